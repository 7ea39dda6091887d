#pragma once

#include "base/scope.h"
#include "game/core/vector2d.h"

namespace quennary {

class Engine;
class Entity;
class Player;
class Shape;

/// Aims and fires: while it is held, the fan of the active weapon lies before the ship, and the server fires
/// at whoever is nearest in it, or into the dark when nobody is.
class Targeter {
 public:
  Targeter(Engine& engine, Player& ship);
  ~Targeter();

  /// Towards a point of the screen. False when this can't be done here: there is a reason to tell the player.
  bool startFire(Point screen);
  void aim(Point screen);
  void stopFire();
  bool fires() const { return fires_; }
  /// A frame of the world.
  void update();

  /// Somebody that the active weapon could hit, near a point of the screen.
  Entity* near(Point screen, float distance) const;

 private:
  bool suits(const Entity& entity) const;
  Entity* nearest() const;
  void drawFan();

  Engine& engine_;
  Player& ship_;
  std::shared_ptr<Shape> fan_;
  double angle_ = 0;  // radians
  int target_ = -1, slot_ = 0;
  bool fires_ = false, asked_ = false;
  Scope again_;
};

}  // namespace quennary
