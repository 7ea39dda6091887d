#pragma once

namespace quennary::server {

class Game;
struct Entity;

/// Whether a pilot's ship is in an area that hides it.
bool isInMist(Game& game, const Entity& ship);

}  // namespace quennary::server
