#pragma once

#include <string_view>

#include "base/value.h"
#include "rules/sectors.h"

namespace quennary::server {

class Game;
class Player;
class Sector;
struct Entity;

/// Why the rules of sectors keep the player from flying there.
SectorRefusal refusalOf(const Game& game, const Player& player, const Sector& sector);
inline bool mayEnter(const Game& game, const Player& player, const Sector& sector) {
  return refusalOf(game, player, sector) == SectorRefusal::none;
}

/// Asked for every jump. Raids and matches open their sectors here.
struct MayEnter {
  Player& player;
  const Sector& sector;
  bool& allowed;  ///< so far: what mayEnter() says
};

/// A ship is about to be put into a sector, and nobody has been told yet. Its record may be changed; its
/// "faction" then chooses the place of arrival and the gate. Its `x` and `y` are added to that place.
struct Arriving {
  Player& player;
  const Sector& sector;
  const Sector* from;  ///< null after a login and out of the station
  Entity& ship;
};

/// Whether an enemy has hit the ship in the last ten seconds, which keeps it from leaving by itself.
bool isHitLocked(Game& game, const Entity& ship);

/// Asked for every jump. A group's orders take its members along from wherever they are.
struct MayLeave {
  const Entity& ship;
  const Sector* to;  ///< null while the ship only gets ready
  bool& allowed;     ///< so far: whether it is at a gate and not locked
};

/// Changes fields of a sector's description and tells every player in the game. The change is stored,
/// and so is whatever is written later into an object among the fields.
void changeSector(Game& game, Sector& sector, const Value& fields);
/// The same without telling anybody.
void storeSector(Game& game, Sector& sector, const Value& fields);

/// A mission ship says something to its sector, by the key of a text.
void comment(Sector& sector, const Entity& ship, std::string_view key);

}  // namespace quennary::server
