#include "server/social/chat/chat.h"

#include "rules/chat.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/pilots/pilots.h"

namespace quennary::server {
namespace {

constexpr char kPilotSalute[] = "o7";  // understood in every language

/// Scripted pilots are listed as online, so that they can be invited, and never wait in a room alone.
void lookAfterPilot(Game& game, Player& pilot) {
  Room& everybody = *game.rooms.find("global");
  if (!std::ranges::count(pilot.rooms, &everybody)) game.rooms.join(pilot, everybody);
  for (Room* room : std::vector(pilot.rooms))
    if (room->name.starts_with(kPrivateRoomPrefix) && room->users.size() == 1) game.rooms.leave(pilot, *room);
}

void tidyChannels(Game& game, int64_t) {
  for (Player* player : game.players.present()) {
    game.rooms.leaveForbidden(*player);
    if (orderOf(game, *player)) lookAfterPilot(game, *player);
  }
}

void pilotAcceptsChat(Game& game, const PrivateMessageSent& message) {
  if (!orderOf(game, message.to) || !message.text.starts_with(kChatInvitation)) return;
  Room* const room = game.rooms.find(message.text.substr(kChatInvitation.size()));
  if (!room || privatePartner(room->name, message.to.nick) != message.from.nick) return;
  game.rooms.join(message.to, *room);
  game.rooms.sayIn(*room, message.to, kPilotSalute);
}

constexpr Listener kChatListeners[] = {listen<pilotAcceptsChat>()};

}  // namespace

const Feature chat{.name = "chat", .second = tidyChannels, .listeners = kChatListeners};

}  // namespace quennary::server
