#pragma once

#include <cstdint>

namespace quennary::server {

class Player;

/// The station's shop has sold something.
struct ItemBought {
  Player& player;
  int64_t item;
};

}  // namespace quennary::server
