#pragma once

#include "game/windows/gamepad/navigation.h"

namespace quennary {

class Player;

/// Flies the own ship with the left stick of a gamepad and aims with the right one, if gamepads are on.
class GamepadSteering {
 public:
  explicit GamepadSteering(Player& ship);

 private:
  void steer();
  void aim();

  Player& ship_;
  GamePadNavigationHelper steering_, aiming_;
  Scope scope_;
};

}  // namespace quennary
