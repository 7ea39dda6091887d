#pragma once

#include <cstdint>

#include "base/value.h"

namespace quennary::server {

class Game;
class Player;
class Rules;

/// As the record keeps it, and writing into it changes the record. None for an id that isn't the player's.
Value shipById(const Player& player, int64_t id);

/// What an upgradable storage (item::kHangar, kRawStorage, kRefinedStorage) holds at the player's level of
/// it.
int64_t capacityOf(const Rules& rules, const Player& player, int64_t storageItem);
/// Ships that the factory is building have their places already.
int64_t freeHangarPlaces(const Rules& rules, const Player& player);

/// Puts a new, unarmed ship into the hangar and tells the player. It doesn't ask whether there is room. None
/// for an item type that is no ship.
Value giveShip(Game& game, Player& player, int64_t itemType);
/// The "ship_leveling_status" of messages: the levels of every type of ship.
Value shipLevels(const Rules& rules, const Player& player);

}  // namespace quennary::server
