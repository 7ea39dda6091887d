#pragma once

#include <string_view>
#include <vector>

#include "base/scope.h"
#include "base/signal.h"
#include "game/assets/models/clip_sprite.h"

namespace quennary {

/// A ring with a stick in it that one thumb pulls. The thumb may leave the ring while it holds on, and other
/// fingers change nothing meanwhile.
class TouchStick final : public Container {
 public:
  TouchStick();

  Signal<Point> pulled;  ///< which way, and how far: up to a length of 1. Begins as soon as it is touched
  Signal<> released;
  /// The ring turns and comes to rest, as the interface arrives.
  void arrive();

 private:
  void touched(TouchEvent& event);
  void pull(Point to);

  const DisplayObjectPtr ring_, stick_;
  int finger_ = -1;  // whose touch it is
  Scope turning_, scope_;
};

/// What one thumb has in its lower corner of a touch screen: a stick, and around it the boosters that the
/// ship has loaded and one device.
class TouchPad : public Container {
 public:
  /// All of its room, whatever is shown in it.
  Rect localBounds() const override { return room_; }

 protected:
  struct Booster {
    int slot;
    const char *name, *modifier;
  };
  TouchPad(std::string_view art, Rect room, std::vector<Booster> boosters);

  const std::shared_ptr<ClipSprite> art_;
  const std::shared_ptr<TouchStick> stick_;

 private:
  void newShip();
  void update();
  void step();

  const Rect room_;
  const std::vector<Booster> boosters_;
  Scope ship_, scope_;
};

/// For the left thumb: the ship flies where the stick is pulled, the quicker the further, and stops when it
/// is let go. Repair kits are at hand.
class SteeringPad final : public TouchPad {
 public:
  SteeringPad();

 private:
  void steer(Point way);
  void update();

  int heading_ = -1;  // where the ship was turned last
  Scope ship_, scope_;
};

/// For the right thumb: the active weapon fires where the stick is pulled, for as long as it is held. The
/// mining laser is at hand, and how full the hold is.
class FiringPad final : public TouchPad {
 public:
  FiringPad();

 private:
  void fire(Point way);
  void update();

  bool tried_ = false;  // since the stick was touched
  Scope ship_, fading_, scope_;
};

}  // namespace quennary
