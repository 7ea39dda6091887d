#pragma once

#include <string_view>

namespace quennary::server {

class Game;
struct Entity;

/// What the best running robot of a kind ("mining", "brain", see robots.json) adds for a ship, as a part
/// of 1. Several don't add up: three guards would catch every shot.
double robotBonus(const Game& game, const Entity& ship, std::string_view kind);

}  // namespace quennary::server
