#pragma once

#include <cstdint>

#include "server/players/players.h"

namespace quennary::server {

class Game;

/// What the station can hold of a material, by the level of the storage it goes into; unlimited for other
/// items.
int64_t storageSize(const Game& game, const Player& player, int64_t item);
/// The room that is left of it. What transfers are bringing has its room already.
int64_t storageRoom(const Game& game, const Player& player, int64_t item);

/// What the active ship carries, of all materials.
int64_t carriedAll(const Player& player);
/// Brings up to that much of a material from the ship into the station; returns how much it was.
int64_t unloadCargo(Game& game, Player& player, int64_t item, int64_t amount);
/// Everything that fits, as on docking; returns what came in.
Value unloadAllCargo(Game& game, Player& player);
/// Changes what the ship carries and tells the player; never below nothing or above the ship's room.
/// Returns how much has fitted.
int64_t loadCargo(Game& game, Player& player, int64_t item, int64_t amount);
void loseCargo(Game& game, Player& player);

}  // namespace quennary::server
