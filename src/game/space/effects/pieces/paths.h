#pragma once

#include <optional>

#include "base/random.h"
#include "game/core/vector2d.h"
#include "rules/combat.h"

// How things fly. A path knows neither entities nor displays: its step() moves a Pose by one frame of the
// world and returns true when the flight is over.
namespace quennary {

constexpr double kWorldStep = 1 / 60.0;  ///< seconds of one frame of the world

struct Pose {
  Vector2D position;
  double heading = 0;  ///< the direction of flight, in radians
  double alpha = 1;
};

/// The target as it is in this frame.
struct Aim {
  Vector2D position;
  double radius = 0;
};

Vector2D quadraticBezier(Vector2D start, Vector2D control, Vector2D end, double part);

/// A bolt. It leaves for the place where the target will be, a little askew, and homes in from nearby.
class HomingPath {
 public:
  /// `targetMovement` is in units for each frame.
  HomingPath(Vector2D start, Vector2D target, Vector2D targetMovement, Random& chance);
  bool step(Pose& pose, const Aim& aim);

 private:
  Vector2D velocity_;
  double heading_ = 0;
};

/// A missile. It swings out, gains speed, follows its target, and hits a tenth before the end of its curve.
class CurvedPath {
 public:
  /// `side` is an entity's attackDirectionId: 1 straight on, 2 and 3 to either side, -1 anywhere between.
  CurvedPath(Vector2D start, Vector2D target, int side, double acceleration, Random& chance);
  bool step(Pose& pose, const Aim& aim);

 private:
  Vector2D start_, control_;
  double acceleration_, speed_, percent_ = 0;
};

/// A flight that takes a given time: a bomb to its point, or a reward to a ship that moves.
struct TimedPath {
  Vector2D start;
  double seconds = 1;
  std::optional<Vector2D> end = {};      ///< without one, the target
  std::optional<Vector2D> control = {};  ///< without one, a straight line
  double lastPart = 1;                   ///< of the way, where the flight is over
  double passed = 0;

  /// One of a cluster of bombs, each on a curve of its own.
  static TimedPath lobbed(Vector2D start, Vector2D end, double seconds, Random& chance);
  bool step(Pose& pose, const Aim& aim);
};

/// A shot that misses. It takes the shooter's own speed along, and fades towards the end of the weapon's
/// range. A missile weaves on its way.
class StrayPath {
 public:
  /// `carried` is in units for each frame.
  static StrayPath bolt(Vector2D start, double heading, Vector2D carried, const WeaponRange& range);
  static StrayPath missile(Vector2D start, double heading, Vector2D carried, const WeaponRange& range,
                           Random& chance);
  bool step(Pose& pose, const Aim& aim);

 private:
  StrayPath(Vector2D start, double heading, Vector2D carried, double speed, double fadesFrom, double range);

  Vector2D course_, velocity_;
  double heading_, stride_, fadesFrom_, range_;
  double flown_ = 0, swing_ = 0, phase_ = 0, phaseStep_ = 0;
};

/// A projectile that the server has aimed. It never arrives by itself.
struct StraightPath {
  Vector2D velocity;  ///< units a second
  bool step(Pose& pose, const Aim& aim) const;
};

/// A projectile that the server says has hit: it closes in on its victim.
struct CapturePath {
  bool step(Pose& pose, const Aim& aim) const;
};

/// Whether a place is reached by the flame of a ship that faces `facing`, in radians.
bool isInFlame(Vector2D ship, double facing, Vector2D place);

}  // namespace quennary
