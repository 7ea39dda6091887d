#include "game/space/effects/pieces/paths.h"

#include <algorithm>

#include "game/core/angles.h"

namespace quennary {
namespace {

constexpr double kDegree = MathUtils::DEG_TO_RAD;
constexpr double kBoltSpeed = 650, kStrayMissileSpeed = 800;  // units a second
constexpr double kBoltStride = kBoltSpeed * kWorldStep;
constexpr double kBoltSpread = 7 * kDegree, kHomingRange = 350;
constexpr double kMissileFan = 130 * kDegree, kBombFan = 120 * kDegree;
constexpr double kCurveEnd = 0.9;
constexpr double kFlameRange = 250, kFlameHalfAngle = 30 * kDegree;

/// Moves to a place and faces the way there.
void flyTo(Pose& pose, Vector2D place) {
  if (place != pose.position) pose.heading = (place - pose.position).toRotation();
  pose.position = place;
}

}  // namespace

Vector2D quadraticBezier(Vector2D start, Vector2D control, Vector2D end, double part) {
  const double rest = 1 - part;
  return start * (rest * rest) + control * (2 * part * rest) + end * (part * part);
}

HomingPath::HomingPath(Vector2D start, Vector2D target, Vector2D targetMovement, Random& chance) {
  const Vector2D way = target - start;
  const Vector2D predicted = way + targetMovement * std::round(way.length() / kBoltStride);
  velocity_ =
      Vector2D::rotToHeading(predicted.toRotation() + chance.real(-kBoltSpread, kBoltSpread)) * kBoltStride;
}

bool HomingPath::step(Pose& pose, const Aim& aim) {
  const Vector2D way = aim.position - pose.position;
  // A bolt that has lost its target would fly on for ever, and the hit would never be shown.
  if (way.length() < kHomingRange || way.dotOf(velocity_) < 0) {
    const double wanted = way.toRotation();
    heading_ = wanted + 0.01 * MathUtils::simplifyRadian(wanted - heading_);
    velocity_ = Vector2D::rotToHeading(heading_) * kBoltStride;
  }
  flyTo(pose, pose.position + velocity_);
  return pose.position.distanceTo(aim.position) < std::max(aim.radius, kBoltStride);
}

CurvedPath::CurvedPath(Vector2D start, Vector2D target, int side, double acceleration, Random& chance)
    : start_(start), acceleration_(acceleration / 1000 * chance.real(1, 1.2)) {
  const double turn = side == -1 ? chance.real(-0.5, 0.5) : side == 2 ? 0.5 : side == 3 ? -0.5 : 0;
  const Vector2D way = target - start;
  const double distance = std::trunc(way.length());
  const double swing = std::min(600.0, std::trunc(distance * chance.real(0.3, 0.7)));
  control_ = start + Vector2D::rotToHeading(way.toRotation() + turn * kMissileFan) * swing;
  // A near target is reached sooner.
  speed_ = acceleration_ * (std::max(50.0, 700 - distance) * 0.15 + 50);
}

bool CurvedPath::step(Pose& pose, const Aim& aim) {
  speed_ += acceleration_;
  percent_ += speed_;
  flyTo(pose, quadraticBezier(start_, control_, aim.position, percent_));
  return percent_ >= kCurveEnd;
}

TimedPath TimedPath::lobbed(Vector2D start, Vector2D end, double seconds, Random& chance) {
  const Vector2D way = end - start;
  const double heading = way.toRotation() + chance.real(-0.5, 0.5) * kBombFan;
  const double swing = std::min(700.0, std::trunc(way.length() * chance.real(0.2, 1)));
  return {start, seconds, end, start + Vector2D::rotToHeading(heading) * swing, kCurveEnd};
}

bool TimedPath::step(Pose& pose, const Aim& aim) {
  passed += kWorldStep;
  const double part = passed < seconds ? passed / seconds : 1;
  const Vector2D goal = end.value_or(aim.position);
  flyTo(pose, control ? quadraticBezier(start, *control, goal, part) : start + (goal - start) * part);
  return part >= lastPart;
}

StrayPath::StrayPath(Vector2D start, double heading, Vector2D carried, double speed, double fadesFrom,
                     double range)
    : course_(start),
      velocity_(Vector2D::rotToHeading(heading) * (speed * kWorldStep) + carried),
      heading_(heading),
      stride_(speed * kWorldStep),
      fadesFrom_(fadesFrom),
      range_(range) {}

StrayPath StrayPath::bolt(Vector2D start, double heading, Vector2D carried, const WeaponRange& range) {
  return {start, heading, carried, kBoltSpeed, double(range.optimal), double(range.max)};
}

StrayPath StrayPath::missile(Vector2D start, double heading, Vector2D carried, const WeaponRange& range,
                             Random& chance) {
  StrayPath path(start, heading, carried, kStrayMissileSpeed, range.optimal * 0.8, range.max);
  path.swing_ = chance.whole(2, 4) * (chance.real() > 0.5 ? -1 : 1);
  path.phaseStep_ = kWorldStep * 1000 / chance.whole(150, 249);
  return path;
}

bool StrayPath::step(Pose& pose, const Aim&) {
  course_ += velocity_;
  phase_ += phaseStep_;
  flyTo(pose, course_ + Vector2D{-velocity_.y, velocity_.x} * (std::sin(phase_) * swing_));
  if (swing_ == 0) pose.heading = heading_;
  flown_ += stride_;
  if (flown_ > range_) return true;
  if (flown_ > fadesFrom_) pose.alpha = (range_ - flown_) / (range_ - fadesFrom_);
  return false;
}

bool StraightPath::step(Pose& pose, const Aim&) const {
  flyTo(pose, pose.position + velocity * kWorldStep);
  return false;
}

bool CapturePath::step(Pose& pose, const Aim& aim) const {
  pose.position += (aim.position - pose.position) * 0.15;
  return pose.position.distanceTo(aim.position) < std::max(aim.radius, kBoltStride);
}

bool isInFlame(Vector2D ship, double facing, Vector2D place) {
  const Vector2D way = place - ship;
  return way.length() < kFlameRange &&
         std::abs(MathUtils::simplifyRadian(way.toRotation() - facing)) <= kFlameHalfAngle + 1e-9;
}

}  // namespace quennary
