#include "server/space/travel/speed_limit.h"

#include <algorithm>
#include <utility>

namespace quennary::server {
namespace {

constexpr double kTolerance = 1.2, kSavedSeconds = 10, kSecondsPerWarp = 10;

}  // namespace

void SpeedLimit::earn(double speed, int64_t now) {
  const double seconds = double(std::max<int64_t>(0, now - std::exchange(counted_, now))) / 1000;
  const double most = std::max(kFirstDistance, speed * kTolerance * kSavedSeconds);
  distance_ = std::min(most, distance_ + speed * kTolerance * seconds);
  warps_ = std::min(kMostWarps, warps_ + seconds / kSecondsPerWarp);
}

bool SpeedLimit::allowsFlight(double distance, double speed, int64_t now) {
  earn(speed, now);
  if (distance > distance_) return false;
  distance_ -= distance;
  return true;
}

bool SpeedLimit::allowsWarp(double speed, int64_t now) {
  earn(speed, now);
  if (warps_ < 1) return false;
  warps_ -= 1;
  return true;
}

}  // namespace quennary::server
