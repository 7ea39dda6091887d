#pragma once

#include "content/tool/interface/script.h"
#include "content/tool/sound/wave.h"

namespace quennary {

/// Plays a song from its recipe: a row of chords, and instruments that follow them. It ends where it begins,
/// so that the game can repeat it without a seam. content/sounds/README.md explains the words.
Wave makeSong(const Statement& recipe);

}  // namespace quennary
