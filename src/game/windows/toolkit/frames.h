#pragma once

#include <algorithm>
#include <cmath>

#include "game/core/global.h"
#include "game/core/loop.h"

namespace quennary {

// The game's own motion is given for each frame of a sixtieth of a second. Screens show more or fewer, so
// what moves with Global::loop asks how many such frames its last step stood for.

/// 1 at 60 pictures a second, 0.5 at 120; after a pause no more than a few.
inline double passedFrames() { return std::clamp(Global::loop->frameRateFactor(), 0.0, 6.0); }

}  // namespace quennary
