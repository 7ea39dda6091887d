#pragma once

struct SDL_Window;

namespace quennary {

/// Gives the window the game's icon, a ship in a ring. It is computed, since it is needed before any content.
void setWindowIcon(SDL_Window& window);

}  // namespace quennary
