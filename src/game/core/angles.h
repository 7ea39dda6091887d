#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/core/vector2d.h"

namespace quennary {

/// Directions in radians and degrees.
struct MathUtils {
  static constexpr double RAD_TO_DEG = 180 / std::numbers::pi, DEG_TO_RAD = std::numbers::pi / 180;

  /// The same angle between -pi and pi.
  static double simplifyRadian(double radians) {
    constexpr double kTurn = 2 * std::numbers::pi;
    if (std::abs(radians) <= std::numbers::pi) return radians;
    const double rest = std::fmod(radians, kTurn);
    if (radians > 0) return rest < std::numbers::pi ? rest : rest - kTurn;
    return rest > -std::numbers::pi ? rest : rest + kTurn;
  }

  // No caller in the game.
  /// Which way is shorter: 1 towards growing angles, -1 the other way, 0 when it is close enough.
  static int getSmallestRotationDirection(double current, double target, double tolerance = 0) {
    const double way = simplifyRadian(simplifyRadian(target) - simplifyRadian(current));
    return way < -tolerance ? -1 : way > tolerance ? 1 : 0;
  }
  /// From the first place to the second, in degrees from 0 to below 360.
  static double calcAngle(Vector2D from, Vector2D to) {
    const double degrees = (to - from).toRotation() * RAD_TO_DEG;
    return degrees < 0 ? degrees + 360 : degrees;
  }
};

/// Ships are drawn in 96 directions. Frame 0 looks along the x axis, and frames grow with the angle. The
/// server counts in steps of two frames. Nothing is wrapped here: a full turn is frame 96.
struct FrameAngle {
  static constexpr int kFrames = 96;
  static constexpr double kTurn = 2 * std::numbers::pi;

  static double frameToRad(double frame) { return frame / kFrames * kTurn; }
  static int angleToFrame(int degrees) { return degrees * kFrames / 360; }
  static int radToFrame(double radians) { return int(radians / kTurn * kFrames); }

  // No caller in the game.
  static int frameToAngle(int frame) { return frame * 360 / kFrames; }
};

/// One angle that can be read as degrees, radians, one of 24 frames of 15 degrees, or a direction. No caller
/// in the game.
class Angle {
 public:
  static Angle angleFromDeg(double degrees) { return Angle(degrees); }
  static Angle angleFromRad(double radians) { return Angle(radians * MathUtils::RAD_TO_DEG); }
  static Angle angleFromFrames(int frame) { return Angle(wrapFrame(frame) * kFrameDegrees); }
  static Angle angleFromVector(Vector2D direction) { return angleFromRad(direction.toRotation()); }
  Angle() = default;

  /// From -360 to 360, both included.
  double deg() const {
    const double turns = std::max(0.0, std::ceil(std::abs(degrees_) / 360) - 1);
    return degrees_ - std::copysign(turns * 360, degrees_);
  }
  /// Never negative.
  double degFromNegativeVector() const {
    return degrees_ < 0 ? degrees_ - std::floor(degrees_ / 360) * 360 : degrees_;
  }
  int originalDeg() const { return int(degrees_); }
  double rad() const { return degrees_ * MathUtils::DEG_TO_RAD; }
  int frames() const { return wrapFrame(int(std::floor(deg() / kFrameDegrees + 0.5))); }
  Vector2D vector() const { return {std::cos(rad()), std::sin(rad())}; }

  void addDeg(double degrees) { degrees_ += degrees; }
  void addFrames(int frames) { degrees_ += frames * kFrameDegrees; }
  void add(Angle other) { degrees_ += other.originalDeg(); }
  void subtract(Angle other) { degrees_ -= other.originalDeg(); }
  void multiply(Angle other) { degrees_ *= other.originalDeg(); }
  void divide(double divisor) { degrees_ /= divisor == 0 ? 1 : divisor; }
  void zero() { degrees_ = 0; }
  Angle subtractedBy(Angle other) const { return Angle(degrees_ - other.originalDeg()); }
  Angle multipliedBy(double factor) const { return Angle(degrees_ * factor); }
  Angle dividedBy(double divisor) const { return Angle(divisor == 0 ? 0 : degrees_ / divisor); }
  /// The shorter way from the other angle to this one, from -180 to 180 degrees.
  Angle difference(Angle other) const { return Angle(std::remainder(degrees_ - other.degrees_, 360)); }
  int diff(Angle other) const { return std::abs(difference(other).originalDeg()); }

 private:
  static constexpr int kFrames = 24, kFrameDegrees = 15;
  explicit Angle(double degrees) : degrees_(degrees) {}
  static int wrapFrame(int frame) { return (frame % kFrames + kFrames) % kFrames; }

  double degrees_ = 0;
};

}  // namespace quennary
