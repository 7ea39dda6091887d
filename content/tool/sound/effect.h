#pragma once

#include "content/tool/interface/script.h"
#include "content/tool/sound/wave.h"

namespace quennary {

/// Makes a sound from its recipe: layers of tones and noises, each with its own pitch, filter and envelope,
/// then the room around them. content/sounds/README.md explains the words. Each further version is the same
/// thing happening once more.
Wave makeEffect(const Statement& recipe, int version = 1);

}  // namespace quennary
