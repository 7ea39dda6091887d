#pragma once

#include <string>

#include "base/scope.h"
#include "game/connection/rooms.h"

namespace quennary {

class Dispatcher;
class SmartfoxManager;

/// Knows which sector the own ship is in: the one whose room the game server has put the player into.
class SectorController {
 public:
  SectorController(SmartfoxManager& server, Dispatcher& dispatcher);

  /// None before the first sector, and on the way from one to the next.
  const RoomPtr& getCurrentGameRoom() const { return room_; }
  /// "1_20_3_3"; stays while the player is docked or away.
  const std::string& current() const { return current_; }
  /// Whether the sector's state is known to be right; not after a pause.
  bool valid() const { return valid_; }
  void setValid(bool valid) { valid_ = valid; }

 private:
  void entered(const RoomPtr& room);

  Dispatcher& dispatcher_;
  RoomPtr room_;
  std::string current_;
  bool valid_ = false;
  Scope scope_;
};

}  // namespace quennary
