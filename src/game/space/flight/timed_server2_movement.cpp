#include "game/space/flight/timed_server2_movement.h"

#include <algorithm>
#include <cmath>

#include "display/engine.h"
#include "game/core/angles.h"
#include "game/space/ships/space_ship.h"

namespace quennary {
namespace {

constexpr double kPush = 1.2;
constexpr double kGlide = 0.95, kGlideAtLast = 0.75;  // what a frame without push leaves of the velocity
constexpr double kPointsPerSecond = 5;
constexpr double kUsualLag = 1.6;  // points that a ship is behind
constexpr Duration kSilence = 1s;
constexpr double kOuterEdge = 15000;   // world units; a push never carries a ship beyond
constexpr double kLongestGlide = 5.5;  // seconds; only a ship whose points were held up would take longer

}  // namespace

void TimedServer2Movement::setSpeed(double part, double /*barrier*/) {
  if (part == speed_) return;
  speed_ = part < 0.1 ? part : part < 0.35 ? 1 / 3.0 : part < 1 ? 1 : (part + 1) / 2;
}

void TimedServer2Movement::steerTo(int frame, bool /*animate*/) {
  heading_ = Vector2D::rotToHeading(FrameAngle::frameToRad(frame));
  ship_.display().turnTo(frame);
}

void TimedServer2Movement::receivedAngleChange(int frame) {
  steerTo(frame);
  stopFrame_ = frame;
}

void TimedServer2Movement::receivedMoveTo(Vector2D place, bool isLast) {
  if (blocked_ || !std::isfinite(place.x) || !std::isfinite(place.y)) return;
  const Vector2D way = place - ship_.position;
  const double perPoint = ship_.serverSpeed() / kPointsPerSecond;
  kept_ = isLast ? kGlideAtLast : kGlide;
  if (perPoint > 0) {
    const double step = known_ ? place.distanceTo(last_) : 0;
    // As quick as the other game says, and a bit more or less to stay as far behind as usual.
    if (!known_)
      setSpeed(way.length() / perPoint);
    else if (!isLast && step > 1)
      setSpeed(step / perPoint * way.length() / (step * kUsualLag));
  }
  last_ = place;
  known_ = true;

  glide_.reset();
  pushed_ = true;
  if (!std::exchange(moving_, true)) ship_.onStartMoving();
  if (isLast) {
    glideTo(place);
    stop();
    turnAtLast();
    return;
  }
  silentAt_ = engine_.clock.now() + kSilence;
  steerTo(FrameAngle::radToFrame(way.toRotation()));
}

void TimedServer2Movement::glideTo(Vector2D place) {
  engine_.motion.tween(glide_, std::min(speed_, kLongestGlide))
      .to(ship_.position.x, place.x)
      .to(ship_.position.y, place.y)
      .ease(Ease::quadOut)
      .then([this] { turnAtLast(); });
}

void TimedServer2Movement::turnAtLast() {
  if (const int frame = std::exchange(stopFrame_, -1); frame >= 0) steerTo(frame);
}

void TimedServer2Movement::stop() {
  pushed_ = false;
  if (std::exchange(moving_, false)) ship_.onStopMoving();
}

void TimedServer2Movement::block(bool blocked) {
  blocked_ = blocked;
  forgetCourse();
}

void TimedServer2Movement::forgetCourse() {
  known_ = false;
  velocity_ = {};
  glide_.reset();
  stop();
}

void TimedServer2Movement::update() {
  if (blocked_) return;
  if (pushed_ && engine_.clock.now() >= silentAt_) {
    glideTo(last_);
    stop();
  }
  if (pushed_) {
    velocity_ += heading_ * (kPush * kPush * speed_ * speed_);
    velocity_.truncate(ship_.serverSpeed() / kFramesPerSecond * speed_);
  } else {
    velocity_ *= kept_;
  }
  if (velocity_.length() <= 0.01) return;
  const Vector2D place = ship_.position + velocity_;
  ship_.position = {std::clamp(place.x, 0.0, kOuterEdge), std::clamp(place.y, 0.0, kOuterEdge)};
}

}  // namespace quennary
