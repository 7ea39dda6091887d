#pragma once

#include <SDL.h>

#include "platform/window.h"

namespace quennary {

/// The game's number for a key: letters by the player's layout, or by their place where the layout writes
/// other letters (so that steering works on a Cyrillic keyboard).
Key keyNumber(const SDL_Keysym& symbol);

}  // namespace quennary
