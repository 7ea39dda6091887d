#pragma once

namespace quennary {

/// The first two speed-ups of a timed process each halve what is left; this one ends it.
constexpr int kFinalSpeedUp = 3;

}  // namespace quennary
