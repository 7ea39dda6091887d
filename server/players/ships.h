#pragma once

#include "base/value.h"
#include "server/players/players.h"
#include "server/rules/rules.h"

namespace quennary::server {

/// In the record of a ship: for which of "energy", "missile" and "repairkit" its pilot has chosen a grade.
constexpr const char* kAmmoChosen = "ammo_chosen";
/// Where the pilot hasn't, the ship uses the best that it carries.
void useBestAmmo(const Rules& rules, Value ship);

/// The ship that the player flies, as the record keeps it: blueprint, loading, fitting. Writing into it
/// changes the record.
Value activeShip(const Player& player);

/// A ship with all that clients read of it in the hangar and on board: the short form of the record filled in
/// from the blueprint and from the weapons and devices in its slots.
Value describedShip(const Rules& rules, const Player& player, const Value& ship);
/// The same as everybody in the sector sees it, with its pilot.
Value shipInSpace(const Rules& rules, const Player& player);

/// The player's level in the ship's class, 0 to 15, and the part of it that counts for this size, 0 to 5.
int classLevel(const Player& player, const Value& blueprint);
int shipLevel(const Player& player, const Value& blueprint);
/// What the player adds to the credits that a fight group earns: 0.05 is 5 %.
double groupBonusOf(const Player& player);
/// What the ship can carry, and what it carries.
int64_t cargoSpace(const Player& player, const Value& blueprint);
Value describedCargo(const Rules& rules, const Player& player);

}  // namespace quennary::server
