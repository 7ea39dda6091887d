#pragma once

#include "game/windows/toolkit/frames.h"

/// The motion that the kinetic areas and lists share. Speeds are in units per frame.
namespace quennary::kinetic {

constexpr float kSlip = 7;     ///< a shorter drag is still a tap
constexpr double kCaught = 3;  ///< a finger stops content that is faster, and presses nothing on it
constexpr double kKept = 0.9;  ///< the part of the speed that is left after a frame

/// Slows thrown content down and returns how far it moves meanwhile.
inline double glide(double& speed, double frames) {
  const double distance = wayOf(speed, kKept, frames);
  speed *= std::pow(kKept, frames);
  return distance;
}

}  // namespace quennary::kinetic
