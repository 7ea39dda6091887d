#pragma once

#include <string>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class BasePlayer;

/// Takes the player to another pilot: undocks, flies to the gate, jumps to that pilot's sector and goes on by
/// afterburner to a place beside its ship. It is a part of the player, and one journey runs at a time.
/// Docking and the end of the login end it.
class WarpToPlayerAutomation {
 public:
  explicit WarpToPlayerAutomation(BasePlayer&) {}

  /// `pilot` has the "nick", and as "room" the id of a sector. The player is told of an unknown sector.
  void start(const Value& pilot);
  void exit() { running_.reset(); }

 private:
  void check();
  void leaveSector();
  void approach();

  std::string targetName, targetSector;
  bool isReadyAfterJump = false, isOnTheWay = false, wasInSpace_ = false;
  int looks_ = 0, checksDocked_ = 0;
  Scope running_;
};

}  // namespace quennary
