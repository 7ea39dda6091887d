#pragma once

#include <string_view>

#include "base/value.h"

namespace quennary::server {

class Game;
class Player;
class Sector;
struct Entity;

/// Whether the sector is on the map, and open to the player's faction and ship.
bool mayEnter(const Game& game, const Player& player, const Sector& sector);

/// Asked for every jump. Raids and matches open their sectors here.
struct MayEnter {
  Player& player;
  const Sector& sector;
  bool& allowed;  ///< so far: what mayEnter() says
};

/// Changes fields of a sector's description and tells every player in the game. The change is stored,
/// and so is whatever is written later into an object among the fields.
void changeSector(Game& game, Sector& sector, const Value& fields);
/// The same without telling anybody.
void storeSector(Game& game, Sector& sector, const Value& fields);

/// A mission ship says something to its sector, by the key of a text.
void comment(Sector& sector, const Entity& ship, std::string_view key);

}  // namespace quennary::server
