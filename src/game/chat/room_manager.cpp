#include "game/chat/room_manager.h"

#include "game/connection/smartfox_manager.h"

namespace quennary {
namespace {

constexpr char kGlobal[] = "global";

}  // namespace

RoomManager::RoomManager(SmartfoxManager& server, UserList& users) : server_(server) {
  GameClient& client = server.getSFS();
  client.roomJoin.connect(scope_, [&users](const RoomPtr& room) {
    if (room->name != kGlobal) return;
    for (const User& user : room->users) users.add(user);
  });
  client.userEnterRoom.connect(scope_, [&users](const RoomPtr& room, const User& user) {
    if (room && room->name == kGlobal) users.add(user);
  });
  client.userExitRoom.connect(scope_, [&users](const RoomPtr& room, const User& user) {
    if (room && room->name == kGlobal) users.remove(user.name);
  });
}

void RoomManager::joinRoom(const std::string& sector) { server_.getSFS().joinRoom(sector); }
void RoomManager::joinGlobalChannel() { server_.getSFS().joinRoom(kGlobal); }

}  // namespace quennary
