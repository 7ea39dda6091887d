#pragma once

#include "controls/glide.h"
#include "game/windows/toolkit/frames.h"

/// The motion that the kinetic areas and lists share. Speeds are in units per frame.
namespace quennary::kinetic {

constexpr float kSlip = 7;     ///< a shorter drag is still a tap
constexpr double kCaught = 3;  ///< a finger stops content that is faster, and presses nothing on it
constexpr double kKept = 0.9;  ///< the part of the speed that is left after a frame

/// Slows thrown content down and returns how far it moves meanwhile.
inline double glide(double& speed, double frames) {
  // The speed is the way of the next whole frame, a little less than that of this instant.
  const double fading = -1 / std::log(kKept);
  return glideOn(speed, frames, fading) / (fading * (1 - kKept));
}

}  // namespace quennary::kinetic
