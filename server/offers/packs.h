#pragma once

#include <cstdint>
#include <string_view>

namespace quennary::server {

class Game;
class Player;

/// The days begin when the same pack ends, if it is still running; for a VIP pack, when the last of them
/// ends.
void rentPack(Game& game, Player& player, int64_t pack, int64_t days);

/// The event for a bought pack whose content the player has received.
struct PackDelivered {
  Player& player;
  std::string_view pack;
};

/// False for a level package or a cheaper version of a pack, unless that is the player's running offer.
bool isOnSale(const Game& game, const Player& player, std::string_view pack);

}  // namespace quennary::server
