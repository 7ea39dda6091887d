#pragma once

#include <cmath>

namespace quennary {

/// How everything slows down that has been thrown: each `fading` of time leaves 1/e of the speed. Takes that
/// much off `speed` for the time that has passed and returns the way gone meanwhile, which doesn't depend on
/// how the time is cut into frames. All three use the same unit of time.
inline double glideOn(double& speed, double passed, double fading) {
  const double lost = speed * (1 - std::exp(-passed / fading));
  speed -= lost;
  return lost * fading;
}

}  // namespace quennary
