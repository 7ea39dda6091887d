#pragma once

#include "game/core/vector2d.h"

namespace quennary {

/// How a ship gets from place to place: the own one as it is steered, the others as the server tells. Every
/// model moves the ship's position in its update(), once in each frame of the world.
///
/// Headings are the 96 frames of FrameAngle.
class IEntityMovement {
 public:
  static constexpr double kFramesPerSecond = 60;  ///< of the world

  virtual ~IEntityMovement() = default;

  virtual void update() = 0;
  /// Where it will be next; `isLast`: it stops there.
  virtual void receivedMoveTo(Vector2D /*place*/, bool /*isLast*/) {}
  virtual void receivedAngleChange(int /*frame*/) {}

  virtual void steerTo(int /*frame*/, bool /*animate*/ = true) {}
  /// Along its heading, so far or without end.
  virtual void moveForward(double /*distance*/ = -1) {}
  virtual void stop() {}
  /// While something else moves the ship.
  virtual void block(bool /*blocked*/) {}
  /// It has been put elsewhere, and nothing that was under way pulls it back.
  virtual void forgetCourse() {}
  virtual bool isMoving() const = 0;
  /// Part of the full speed; what is below `barrier` counts as that.
  virtual void setSpeed(double /*part*/, double /*barrier*/ = 1 / 3.0) {}
  /// Keeps its nose on somebody, -1 for nobody.
  virtual void lookAtTarget(int /*id*/) {}
  /// In units for each frame of the world; shots take it along.
  virtual Vector2D moveVelocity() const { return {}; }
};

}  // namespace quennary
