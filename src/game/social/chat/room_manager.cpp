#include "game/social/chat/room_manager.h"

#include <algorithm>

#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/world/sector_controller.h"

namespace quennary {
namespace {

constexpr int kMostUsers = 5000;

}  // namespace

RoomManager::RoomManager(SmartfoxManager& server, UserList& users) : server_(server) { listen(users); }

void RoomManager::listen(UserList& users) {
  GameClient& client = server_.getSFS();
  client.roomJoin.connect(scope_, [this, &users](const RoomPtr& room) {
    if (room->name == CHANNEL_GLOBAL)
      for (const User& user : room->users) users.add(user);
    joined(room);
  });
  client.roomAdd.connect(scope_, [this](const RoomPtr& room) {
    if (opening_.erase(room->name)) joinRoom(room->name);
  });
  const auto refused = [this](const std::string& name) {
    opening_.erase(name);
    joining_ = false;
    next();
  };
  client.roomJoinError.connect(scope_, refused);
  client.roomCreationError.connect(scope_, refused);
  client.userEnterRoom.connect(scope_, [&users](const RoomPtr& room, const User& user) {
    if (room && room->name == CHANNEL_GLOBAL) users.add(user);
  });
  client.userExitRoom.connect(scope_, [&users](const RoomPtr& room, const User& user) {
    if (room && room->name == CHANNEL_GLOBAL) users.remove(user.name);
  });
}

void RoomManager::joinRoom(const std::string& name) {
  const std::string channel = getChannel(name);
  if (channel != CHANNEL_GLOBAL && joined_.count(channel)) return;
  if (!server_.getSFS().room(name)) {
    if (opening_.insert(name).second) server_.getSFS().createRoom(name, kMostUsers);
    return;
  }
  if (std::exchange(joining_, true)) {
    if (std::find(waiting_.begin(), waiting_.end(), name) == waiting_.end()) waiting_.push_back(name);
    return;
  }
  server_.getSFS().joinRoom(name);
}

void RoomManager::joined(const RoomPtr& room) {
  joining_ = false;
  if (!room->game) {
    joined_[getChannel(room->name)] = room;
    changed();
  }
  next();
}

void RoomManager::next() {
  if (waiting_.empty() || joining_) return;
  const std::string name = waiting_.front();
  waiting_.pop_front();
  joinRoom(name);
}

void RoomManager::joinGlobalChannel() { joinRoom(std::string(CHANNEL_GLOBAL)); }

void RoomManager::joinFactionChannel() {
  joinRoom(std::string(CHANNEL_FACTION) + (Global::basePlayer->getFactionId() == 1 ? "#1" : "#2"));
}

void RoomManager::joinAllianceChannel() {
  if (const int id = Global::basePlayer->getAllianceId(); id > 0)
    joinRoom(std::string(CHANNEL_ALLIANCE) + "#" + std::to_string(id));
}

void RoomManager::joinSectorChannel() {
  if (!Global::getSector()->getCurrent()) return;
  const std::string name = std::string(CHANNEL_SECTOR) + "#" +
                           std::to_string(Global::basePlayer->getFactionId()) + ":" +
                           Global::getSector()->getCurrent()->getName();
  if (const RoomPtr before = getRoomByChannel(CHANNEL_SECTOR); before && before->name == name) return;
  leaveChat(CHANNEL_SECTOR);
  joinRoom(name);
}

void RoomManager::leaveChat(std::string_view channel) {
  const auto found = joined_.find(channel);
  if (found == joined_.end()) return;
  server_.getSFS().leaveRoom(found->second->id);
  joined_.erase(found);
  changed();
}

void RoomManager::rejoin() {
  joinFactionChannel();
  joinAllianceChannel();
  joinSectorChannel();
}

void RoomManager::clear() {
  waiting_.clear();
  opening_.clear();
  joining_ = false;
}

void RoomManager::clearJoinedChannels() {
  clear();
  joined_.clear();
  changed();
}

std::vector<std::string> RoomManager::getChannelList() const {
  std::vector<std::string> list;
  for (const std::string_view channel : {CHANNEL_FACTION, CHANNEL_ALLIANCE, CHANNEL_SECTOR})
    if (joined_.count(channel)) list.emplace_back(channel);
  return list;
}

std::string RoomManager::getChannelName(std::string_view channel) {
  if (channel == CHANNEL_FACTION) return Global::basePlayer->getFactionId() == 1 ? "Verarid" : "Rodadu";
  return Global::_ln("chat." + std::string(channel) + "_channel.text");
}

RoomPtr RoomManager::getRoomByChannel(std::string_view channel) const {
  const auto found = joined_.find(channel);
  return found == joined_.end() ? nullptr : found->second;
}

void RoomManager::muteChannel(const std::string& channel) {
  muted_.insert(channel);
  changed();
}

void RoomManager::activateChannel(const std::string& channel) {
  muted_.erase(channel);
  changed();
}

}  // namespace quennary
