#pragma once

#include <string>

namespace quennary::server {

class Game;
class Player;

/// The event for a player who goes by a new name from now on.
struct NickChanged {
  Player& player;
};

/// The account's player goes by that name from now on, and everybody is told. The account and its player must
/// never have different names: moderators name players by what they see.
void changeNick(Game& game, Player& player, const std::string& nick);

}  // namespace quennary::server
