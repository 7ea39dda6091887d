#pragma once

#include "server/players/players.h"

namespace quennary::server {

class Game;

/// Leaves goods ({item: amount}) adrift where the player's ship is. `owner` is a pilot's uid, or 0.
void putCargoCan(Game& game, Player& player, const Value& goods, int owner);

}  // namespace quennary::server
