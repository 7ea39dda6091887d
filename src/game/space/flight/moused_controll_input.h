#pragma once

#include "base/scope.h"
#include "display/geometry.h"

namespace quennary {

class Engine;
class KeyboardControllInput;
class Player;
struct Touch;

/// Fires towards the pointer while its button is held on open space. Where nobody fires, or without a weapon,
/// the ship flies there instead, the quicker the further away it is. On touch screens both thumbs have their
/// pads (hud/touch_pads.h); a finger on a ship fires at it, and on open space does nothing.
class MousedControllInput {
 public:
  MousedControllInput(Engine& engine, Player& ship, const KeyboardControllInput& keys);

 private:
  void press(const Touch& touch);
  void fly(Point to);

  Engine& engine_;
  Player& ship_;
  const KeyboardControllInput& keys_;
  bool held_ = false;
  int aims_ = -1;  // the touch that fires
  Scope again_, scope_;
};

}  // namespace quennary
