#include "game/social/chat/chat_controller.h"

#include <fmt/format.h>

#include <algorithm>
#include <ctime>

#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/social/chat/room_manager.h"

namespace quennary {
namespace {

constexpr std::string_view kInvitation = "-inviteto>";  // how older clients ask for a room of two

std::string timeOfDay() {
  const std::time_t now = std::time(nullptr);
  const std::tm* const local = std::localtime(&now);
  return fmt::format("{:02}:{:02}", local->tm_hour, local->tm_min);
}

}  // namespace

ChatController::ChatController(SmartfoxManager& server, RoomManager& rooms, const UserList& users)
    : server_(server), rooms_(rooms), users_(users), sendChannel_(RoomManager::CHANNEL_FACTION) {
  GameClient& client = server.getSFS();
  client.publicMessage.connect(scope_,
                               [this](const RoomPtr& room, const User& user, const std::string& text) {
                                 const std::string channel = room ? RoomManager::getChannel(room->name) : "";
                                 if (!channel.empty() && !rooms_.isMuted(channel) && !user.name.empty())
                                   addMessage({.sender = user.name, .text = text, .channel = channel});
                               });
  client.privateMessage.connect(scope_, [this](const User& user, const std::string& text) {
    if (text.find(kInvitation) != text.npos) return;
    if (user.id != server_.uid()) Global::sounds->play("16_chat_privat", SoundManager::FULL_VOLUME);
    addMessage({.sender = user.name, .text = text, .privately = true});
  });
}

// TODO(social/chat): rooms for two, and the fight group's channel.
std::string ChatController::sendChannel() const {
  const std::vector<std::string> channels = rooms_.getChannelList();
  const auto open = [this](const std::string& channel) { return !rooms_.isMuted(channel); };
  if (std::count(channels.begin(), channels.end(), sendChannel_) && open(sendChannel_)) return sendChannel_;
  const auto first = std::find_if(channels.begin(), channels.end(), open);
  return first == channels.end() ? "" : *first;
}

bool ChatController::sendMessage(std::string text) {
  std::erase_if(text, [](char letter) { return letter == '\r' || letter == '\n'; });
  if (text.find_first_not_of(' ') == text.npos) return false;
  if (const BasePlayer& player = *Global::basePlayer; player.isChatMuted()) {
    addMessage({.text = fmt::format("{} ({})", Global::_ln("muted_chat_notice.text"),
                                    Utils::timeToCountDown(player.getChatMutedTime())),
                .notice = true});
    return false;
  }
  if (text.front() == '@') return sendPrivately(text);
  const RoomPtr room = rooms_.getRoomByChannel(sendChannel());
  if (room) server_.getSFS().sendPublicMessage(text, room->id);
  return room != nullptr;
}

bool ChatController::sendPrivately(const std::string& text) {
  const size_t blank = text.find(' ');
  if (blank == text.npos) return false;
  const User* const user = users_.getUserByName(text.substr(1, blank - 1));
  if (user) server_.getSFS().sendPrivateMessage(text.substr(blank + 1), user->id);
  return user;
}

void ChatController::addMessage(ChatLine line) {
  line.time = timeOfDay();
  lines_.push_back(std::move(line));
  if (lines_.size() > MAX_MESSAGES) lines_.pop_front();
  changed();
}

void ChatController::clear() {
  lines_.clear();
  changed();
}

}  // namespace quennary
