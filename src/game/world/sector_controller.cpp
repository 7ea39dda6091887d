#include "game/world/sector_controller.h"

#include "game/connection/smartfox_manager.h"
#include "game/events/events.h"

namespace quennary {

SectorController::SectorController(SmartfoxManager& server, Dispatcher& dispatcher)
    : dispatcher_(dispatcher) {
  GameClient& client = server.getSFS();
  client.roomJoin.connect(scope_, [this](const RoomPtr& room) {
    if (room->game) entered(room);
  });
  // Rooms belong to their connection.
  client.connection.connect(scope_, [this](bool, const std::string&) { room_ = nullptr; });
  client.connectionLost.connect(scope_, [this](const std::string&) { room_ = nullptr; });
  client.userExitRoom.connect(scope_, [this, &client](const RoomPtr& room, const User& user) {
    if (room == room_ && user.id == client.userId()) room_ = nullptr;
  });
}

void SectorController::entered(const RoomPtr& room) {
  room_ = room;
  current_ = room->name;
  valid_ = true;
  dispatcher_.dispatch(ChangeLevelEvent::onLevelChange);
}

}  // namespace quennary
