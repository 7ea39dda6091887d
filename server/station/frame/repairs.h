#pragma once

#include "base/value.h"

namespace quennary::server {

class Game;
class Player;

/// Ends the recharge or restore of a ship that leaves the hangar. It keeps what it has gained so far.
void interruptRepairs(Game& game, Player& player, Value ship);

}  // namespace quennary::server
