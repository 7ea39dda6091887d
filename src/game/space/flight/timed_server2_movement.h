#pragma once

#include "base/clock.h"
#include "base/scope.h"
#include "game/space/flight/entity_movement.h"

namespace quennary {

class Engine;
class SpaceShip;

/// Moves the ships of other players between the points that their games announce. It steers towards each,
/// quicker the further it lags behind, glides onto the last one, and does so too when nothing is heard for a
/// second.
class TimedServer2Movement final : public IEntityMovement {
 public:
  TimedServer2Movement(Engine& engine, SpaceShip& ship) : engine_(engine), ship_(ship) {}

  void update() override;
  void receivedMoveTo(Vector2D place, bool isLast) override;
  void receivedAngleChange(int frame) override;
  void steerTo(int frame, bool animate = true) override;
  void stop() override;
  void block(bool blocked) override;
  void forgetCourse() override;
  bool isMoving() const override { return moving_; }
  void setSpeed(double part, double barrier = 0) override;
  Vector2D moveVelocity() const override { return velocity_; }

 private:
  void glideTo(Vector2D place);
  void turnAtLast();

  Engine& engine_;
  SpaceShip& ship_;
  Vector2D velocity_, heading_{1, 0}, last_;
  double speed_ = 1, kept_ = 0;
  int stopFrame_ = -1;
  bool pushed_ = false, moving_ = false, blocked_ = false, known_ = false;
  Duration silentAt_{};  // when it stops for lack of news; no timer, as each point would allocate one
  Scope glide_;
};

}  // namespace quennary
