#pragma once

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

  static int frameToAngle(int frame) { return frame * 360 / kFrames; }
  static double frameToRad(double frame) { return frame / kFrames * kTurn; }
  static int angleToFrame(int degrees) { return degrees * kFrames / 360; }
  static int radToFrame(double radians) { return int(radians / kTurn * kFrames); }
};

}  // namespace quennary
