#pragma once

#include "base/value.h"

namespace quennary::server {

class Game;
class Player;
class Sector;

/// Whether faction alerts follow one another by themselves; `--alerts`, or the command `alert-timetable`.
bool& alertsByTimetable(Game& game);
/// Whether an alert that has started and is not over lists the sector.
bool hasRunningAlert(Game& game, const Sector& sector);
/// Lets one pilot collect the reward of an alert that is over, once however often it is awarded.
void awardAlert(Game& game, Player& pilot, const Value& alert);

}  // namespace quennary::server
