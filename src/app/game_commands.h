#pragma once

namespace quennary {

class Console;
class Game;

/// What the debug console can do in the running game.
void addGameCommands(Console& console, Game& game);

}  // namespace quennary
