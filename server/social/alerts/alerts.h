#pragma once

namespace quennary::server {

class Game;
class Sector;

/// Whether faction alerts follow one another by themselves; `--alerts`, or the command `alert-timetable`.
bool& alertsByTimetable(Game& game);
/// Whether an alert that has started and is not over lists the sector.
bool hasRunningAlert(Game& game, const Sector& sector);

}  // namespace quennary::server
