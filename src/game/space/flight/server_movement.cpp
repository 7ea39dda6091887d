#include "game/space/flight/server_movement.h"

#include <algorithm>

#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/space/ships/space_ship.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kServerPush = 1.4, kRollOut = 0.8;
constexpr double kStep = 0.2;         // seconds from one point to the next
constexpr double kFurthest = 2;       // seconds of flight; whoever lags more is put there at once
constexpr double kFacingRange = 1.3;  // of its weapons' range

}  // namespace

bool ServerMovement::face(int* frame) const {
  const Entity* const target =
      target_ < 0 || !Global::world ? nullptr : Global::world->entities.getEntity(target_);
  if (!target) return false;
  const Vector2D way = target->position - ship_.position;
  if (way.length() >= ship_.data()["range"].real() * kFacingRange) return false;
  *frame = FrameAngle::radToFrame(way.toRotation());
  return true;
}

void ServerMovement::receivedMoveTo(Vector2D place, bool /*isLast*/) {
  goal_ = place;
  const Vector2D way = place - ship_.position;
  distance_ = way.length();
  const double perSecond = ship_.serverSpeed();
  if (distance_ > kFurthest * perSecond) {
    ship_.position = place;
    velocity_ = {};
    pushed_ = false;
    return;
  }
  moving_ = pushed_ = true;
  push_ = way.getNormalized() * kServerPush;
  speed_ = (distance_ / (perSecond * kStep) + 1) / 2;
  int frame = 0;
  if (!face(&frame) && distance_ > 0) receivedAngleChange(FrameAngle::radToFrame(way.toRotation()));
}

void ServerMovement::receivedAngleChange(int frame) {
  if (frame == frame_) return;
  frame_ = frame;
  ship_.display().turnTo(frame);
}

void ServerMovement::update() {
  if (pushed_)
    velocity_ += push_;
  else
    velocity_ *= kRollOut;
  velocity_.truncate(ship_.serverSpeed() / kFramesPerSecond * speed_);
  if (velocity_.lengthSq() > 0.01) {
    ship_.position += velocity_;
    const double distance = goal_.distanceTo(ship_.position);
    if (distance > std::exchange(distance_, distance)) pushed_ = false;
  }
  if (int frame = 0; face(&frame)) {
    frame_ = frame;
    ship_.display().setFrame(frame);
  }
}

}  // namespace quennary
