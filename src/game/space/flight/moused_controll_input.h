#pragma once

#include "base/clock.h"
#include "display/geometry.h"

namespace quennary {

class KeyboardControllInput;
class Player;

/// What a press on open space does. With a weapon active the ship fires towards the pointer while the button
/// is held. Without one it flies there, the quicker the further away that is. A quick click on a pilot, a
/// drop box or the own ship opens it. On touch screens only that tap works: the thumbs fly and fire with
/// their pads.
class MousedControllInput {
 public:
  MousedControllInput(Player& ship, const KeyboardControllInput& keys);

 private:
  void press(Point place);
  void beginAiming(Point place);
  void beginFlying(Point place);
  void release(Point place, bool cancelled);
  void setSpeed(Point place);
  int stepOf(Point place) const;

  Player& ship_;
  const KeyboardControllInput& keys_;
  int touch_ = -1;  // the one that is held
  Duration pressed_{0};
  bool aims_ = false;
  Scope flying_, delayedCrosshair_;
};

}  // namespace quennary
