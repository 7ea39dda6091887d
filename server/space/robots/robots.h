#pragma once

#include <string_view>

namespace quennary::server {

class Game;
struct Entity;

/// What the running robots of a kind ("mining", "brain", see robots.json) add for a ship, as a part of 1.
double robotBonus(const Game& game, const Entity& ship, std::string_view kind);

}  // namespace quennary::server
