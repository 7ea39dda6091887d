#pragma once

#include "base/signal.h"

namespace quennary {

struct KeyInput;

/// Turns keys into commands for the own ship. A held arrow key, or W, A, S or D, turns the ship that way and
/// drives it on, two of them between their ways, and letting go of the last one stops it. The weapon keys
/// raise InputCommandEvent. It knows no ship: OwnShipInput feeds it and obeys it.
class KeyboardControllInput {
 public:
  void take(const KeyInput& key);
  /// As if all keys were let go.
  void reset();
  /// While a direction key is held, the mouse doesn't fly.
  bool active() const { return held_ != 0; }

  Signal<int> steerCommand;  ///< to a heading of FrameAngle, which may lie below 0
  Signal<> moveCommand, brakeCommand, switchWeaponCommand;

 private:
  void press(int direction);
  void release(int direction);
  bool isHeld(int direction) const;

  unsigned held_ = 0;  // a bit for each direction
};

}  // namespace quennary
