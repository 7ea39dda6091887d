#pragma once

namespace quennary::server {

class Player;

/// The event for a player who goes by a new name from now on.
struct NickChanged {
  Player& player;
};

}  // namespace quennary::server
