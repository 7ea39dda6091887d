#pragma once

#include "base/scope.h"
#include "display/geometry.h"

namespace quennary {

class Engine;
class KeyboardControllInput;
class Player;

/// Fires towards the pointer while its button is held on open space. Where nobody fires, or without a weapon,
/// the ship flies there instead, the quicker the further away it is. Fingers do both: they fire at whoever
/// they touch, and fly elsewhere.
class MousedControllInput {
 public:
  MousedControllInput(Engine& engine, Player& ship, const KeyboardControllInput& keys);

 private:
  void press(Point at);
  void fly(Point to);

  Engine& engine_;
  Player& ship_;
  const KeyboardControllInput& keys_;
  bool held_ = false;
  Scope again_, scope_;
};

}  // namespace quennary
