#pragma once

namespace quennary::server {

class Game;

/// Whether faction alerts follow one another by themselves; `--alerts`, or the command `alert-timetable`.
bool& alertsByTimetable(Game& game);

}  // namespace quennary::server
