#pragma once

#include <cstdint>

namespace quennary::server {

class Game;
class Player;

/// Gives a docked player so many of any item type, each where it belongs: money to the balance, ships into
/// the hangar, robots into their list, all else into the stock. It doesn't ask whether there is room.
void giveGoods(Game& game, Player& player, int64_t itemType, int64_t amount);

}  // namespace quennary::server
