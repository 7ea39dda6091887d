#pragma once

#include "base/scope.h"
#include "display/geometry.h"

namespace quennary {

class Engine;
class KeyboardControllInput;
class Player;

/// Flies with the mouse: towards the pointer while its button is held on open space, the quicker the further
/// away it is, and after a click to that place.
class MousedControllInput {
 public:
  MousedControllInput(Engine& engine, Player& ship, const KeyboardControllInput& keys);

 private:
  void fly(Point to);

  Engine& engine_;
  Player& ship_;
  const KeyboardControllInput& keys_;
  bool held_ = false;
  Scope again_, scope_;
};

}  // namespace quennary
