#include "server/rooms/rooms.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/log.h"
#include "protocol/actions.h"
#include "rules/chat.h"

namespace quennary::server {
namespace {

// The protocol's error codes.
constexpr int kRoomFull = 20, kNotForYou = 21;

constexpr size_t kLongestName = 100;
constexpr size_t kMostRoomsEach = 20, kMostUnused = 5;

Push refused(int action, int code, const Value& about) {
  return Push::system(action, Value::object({{"ec", code}, {"ep", Value::list({about})}}));
}

Push talk(int kind, int room, const Player& speaker, const std::string& text) {
  return Push::system(kTalk, Value::object({{"t", kind}, {"r", room}, {"u", speaker.uid}, {"m", text}}));
}

}  // namespace

Value describedUser(const Player& player) {
  return Value::list({player.uid, player.nick, player.moderator ? 2 : 0, 0, Value::list()});
}

Value Room::described() const {
  Value room = Value::list({id, name, "default", game, false, false, users.size(), most, Value::list()});
  if (game) {
    room.push(0);
    room.push(0);
  }
  return room;
}

void Room::push(const Push& push, const Player* except) const {
  for (const Player* user : users)
    if (user != except) user->push(push);
}

bool mayChatIn(const Player& player, std::string_view room) {
  const std::string faction = player["faction"].text();
  if (room == "global" || room == "faction#" + faction || room.starts_with("sector#" + faction + ":"))
    return true;
  const int64_t alliance = player["alliance_id"].integer();
  if (alliance > 0 && room == fmt::format("alliance#{}", alliance)) return true;
  if (!player.groupRoom.empty() && room == "group#" + player.groupRoom) return true;
  return !privatePartner(room, player.nick).empty();
}

Room& Rooms::open(std::string_view name, bool game, bool lasting) {
  auto room = std::make_unique<Room>();
  room->id = ++lastId_;
  room->name = name;
  room->game = game;
  room->lasting = lasting;
  rooms_.push_back(std::move(room));
  return *rooms_.back();
}

Room* Rooms::find(std::string_view name) const {
  for (const auto& room : rooms_)
    if (room->name == name) return room.get();
  return nullptr;
}

Room* Rooms::find(int id) const {
  for (const auto& room : rooms_)
    if (room->id == id) return room.get();
  return nullptr;
}

Value Rooms::described(const Player& player) const {
  Value all = Value::list();
  for (const auto& room : rooms_)
    if (room->lasting || !privatePartner(room->name, player.nick).empty()) all.push(room->described());
  return all;
}

void Rooms::join(Player& player, Room& room) {
  if (std::find(room.users.begin(), room.users.end(), &player) == room.users.end()) {
    room.push(Push::system(kUserEntersRoom, Value::object({{"r", room.id}, {"u", describedUser(player)}})));
    room.users.push_back(&player);
    room.opener = 0;
    player.rooms.push_back(&room);
  }
  Value users = Value::list();
  for (const Player* user : room.users) users.push(describedUser(*user));
  player.push(Push::system(kJoinRoom, Value::object({{"r", room.described()}, {"ul", users}})));
}

void Rooms::leave(Player& player, Room& room) {
  if (std::erase(player.rooms, &room) == 0) return;
  room.push(Push::system(kUserLeavesRoom, Value::object({{"r", room.id}, {"u", player.uid}})));
  std::erase(room.users, &player);
  if (!room.lasting && room.users.empty()) close(room);
}

void Rooms::leaveAll(Player& player) {
  while (!player.rooms.empty()) leave(player, *player.rooms.back());
  for (Room* room : unused(player)) close(*room);
}

void Rooms::tell(const Room& room, const Push& push) const {
  const bool isPrivate = room.name.starts_with(kPrivateRoomPrefix);
  for (const Player* player : players_.present())
    if (!isPrivate || mayChatIn(*player, room.name)) player->push(push);
}

void Rooms::close(Room& room) {
  tell(room, Push::system(kRoomGone, Value::object({{"r", room.id}})));
  std::erase_if(rooms_, [&](const auto& one) { return one.get() == &room; });
}

std::vector<Room*> Rooms::unused(const Player& player) const {
  std::vector<Room*> found;
  for (const auto& room : rooms_)
    if (room->opener == player.uid && !room->lasting) found.push_back(room.get());
  return found;
}

void Rooms::askToJoin(Player& player, const Value& asked, int64_t now) {
  Room* room = asked.has("n") ? find(asked["n"].view()) : find(asked["i"].number());
  const Value about = asked.has("n") ? asked["n"] : asked["i"];
  if (!room || room->game || !mayChatIn(player, room->name)) {
    logInfo("rooms", "{} may not join {}", player.nick, about.text());
    return player.push(refused(kJoinRoom, kNotForYou, about));
  }
  if (int(room->users.size()) >= room->most || player.rooms.size() >= kMostRoomsEach ||
      !limits_.admit(limits::kNewsForMany, player.id, now))
    return player.push(refused(kJoinRoom, kRoomFull, about));
  join(player, *room);
}

bool Rooms::mayOpen(const Player& player, std::string_view name) const {
  if (name.size() > kLongestName || !mayChatIn(player, name)) return false;
  if (name.starts_with("sector#")) return name.substr(name.find(':') + 1) == player["room"].view();
  return !name.starts_with(kPrivateRoomPrefix) || players_.byNick(privatePartner(name, player.nick));
}

void Rooms::askToOpen(Player& player, const Value& asked, int64_t now) {
  const std::string name = asked["n"].text();
  if (asked["ig"].flag() || !mayOpen(player, name)) {
    logInfo("rooms", "{} may not open {}", player.nick, name);
    return player.push(refused(kCreateRoom, kNotForYou, name));
  }
  if (Room* const there = find(name)) {
    player.push(Push::system(kCreateRoom, Value::object({{"r", there->described()}})));
    if (asked["aj"].flag()) askToJoin(player, Value::object({{"n", name}}), now);
    return;
  }
  if (unused(player).size() >= kMostUnused || !limits_.admit(limits::kNewRooms, player.id, now))
    return player.push(refused(kCreateRoom, kRoomFull, name));
  Room& room = open(name, false, false);
  room.opener = player.uid;
  tell(room, Push::system(kCreateRoom, Value::object({{"r", room.described()}})));
  if (asked["aj"].flag()) join(player, room);
}

void Rooms::rename(std::string_view pilot, std::string_view name) {
  for (const auto& room : rooms_) room->name = renamedRoom(room->name, pilot, name);
}

void Rooms::leaveForbidden(Player& player) {
  for (Room* room : std::vector(player.rooms))
    if (!room->game && !mayChatIn(player, room->name)) leave(player, *room);
}

void Rooms::sayIn(Room& room, const Player& speaker, const std::string& text) {
  // A right may have ended since it was last looked at.
  const auto belongs = [&](const Player& user) { return room.game || mayChatIn(user, room.name); };
  if (!belongs(speaker)) return;
  const Push said = talk(kPublicTalk, room.id, speaker, text);
  for (const Player* user : room.users)
    if (belongs(*user)) user->push(said);
}

Player* Rooms::say(Player& player, const Value& message, int64_t now) {
  const std::string text = message["m"].text();
  if (text.empty() || text.size() > kLongestChatMessage || player.mutedUntil > now) return nullptr;
  if (!limits_.admit(limits::kChatLines, player.id, now)) return nullptr;
  if (message["t"].integer() == kPublicTalk) {
    Room* const room = find(message["r"].number());
    // The global room only lists who is there.
    if (room && room->name != "global" && std::ranges::count(room->users, &player))
      sayIn(*room, player, text);
    return nullptr;
  }
  if (message["t"].integer() != kPrivateTalk) return nullptr;
  Player* const other = players_.byUid(message["rc"].number());
  // An invitation opens a window at the other player's.
  if (!other || (text.starts_with(kChatInvitation) &&
                 !limits_.admit(limits::kChatInvitations, player.origin, other->id, now)))
    return nullptr;
  Push privately = talk(kPrivateTalk, -1, player, text);
  Value fields = privately.fields();
  fields.set("sd", describedUser(player));
  player.push(privately);  // which tells that it has been passed on
  if (other != &player) other->push(privately);
  return other;
}

}  // namespace quennary::server
