#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace quennary {

/// The first two speed-ups of a timed process each halve what is left; this one ends it.
constexpr int kFinalSpeedUp = 3;
/// When a process ends that has been sped up for the given time.
constexpr int64_t endAfterSpeedUp(int times, int64_t now, int64_t end) {
  return times >= kFinalSpeedUp ? now : now + (end - now) / 2;
}

/// How far a repair has brought a ship's shield from one value to another, with so much of its `length` left.
/// Each speed-up has halved the length, and counts as time gone by.
inline int repairedTo(int from, int to, double length, int speedUps, double left) {
  const double whole = length * std::exp2(speedUps);
  return whole > 0 ? int(to - (double(to) - from) * std::clamp(left, 0.0, whole) / whole) : to;
}

}  // namespace quennary
