#pragma once

#include "game/space/flight/entity_movement.h"

namespace quennary {

class SpaceShip;

/// Moves ships that only the server steers. Each point it names pulls them on; they are quicker the further
/// they lag behind, and roll out once they have passed it.
class ServerMovement final : public IEntityMovement {
 public:
  explicit ServerMovement(SpaceShip& ship) : ship_(ship) {}

  void update() override;
  void receivedMoveTo(Vector2D place, bool isLast) override;
  void receivedAngleChange(int frame) override;
  bool isMoving() const override { return moving_; }
  void lookAtTarget(int id) override { target_ = id; }

 private:
  /// Whether there is a target near enough to look at it.
  bool face(int* frame) const;

  SpaceShip& ship_;
  Vector2D goal_, push_, velocity_;
  double distance_ = 0, speed_ = 0;
  int target_ = -1, frame_ = 0;
  bool pushed_ = false, moving_ = false;
};

}  // namespace quennary
