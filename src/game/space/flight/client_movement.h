#pragma once

#include "base/scope.h"
#include "game/space/flight/entity_movement.h"

namespace quennary {

class Engine;
class SpaceShip;

/// Moves the own ship at once, as it is steered, and tells the server five times a second where it will be a
/// moment later, so that others see it there in time. Nobody corrects it.
class ClientMovement final : public IEntityMovement {
 public:
  ClientMovement(Engine& engine, SpaceShip& ship) : engine_(engine), ship_(ship) {}

  void update() override;
  void steerTo(int frame, bool animate = true) override;
  void moveForward(double distance = -1) override;
  void stop() override;
  void block(bool blocked) override;
  void forgetCourse() override;
  bool isMoving() const override { return moving_; }
  void setSpeed(double part, double barrier = 1 / 3.0) override;
  Vector2D moveVelocity() const override { return velocity_; }

 private:
  double fastest() const;  // in units for each frame
  void begin();
  void tick();
  void rest();
  void send(bool stops);
  Vector2D predicted(int frames) const;
  Vector2D glideEnd() const;

  Engine& engine_;
  SpaceShip& ship_;
  Vector2D velocity_, heading_{1, 0};
  double speed_ = 1, left_ = 0;
  int frame_ = 0;
  bool thrust_ = false, limited_ = false, moving_ = false, blocked_ = false;
  bool ticked_ = false, stopsNext_ = false;
  int sent_ = 0;  // how many of the two last points are known
  Vector2D last_, lastButOne_;
  Scope ticks_, glide_;
};

}  // namespace quennary
