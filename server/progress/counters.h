#pragma once

#include <cstdint>
#include <string>

#include "base/value.h"
#include "server/game/counting.h"

// How deeds move tasks and achievements. `row` is one of their rows, with "counts", "filter" and "max_value".
namespace quennary::server {

class Rules;

/// The details of Deed::load for an item. Its category is "weapon", "ammo", "repair", "booster", "nuclear",
/// "generator" or "robot".
Value itemDetails(const Rules& rules, int64_t item);
/// The detail "what" of Deed::upgrade for an item type, or with 0 for a class in lower case.
std::string upgradeKind(const Rules& rules, int64_t item, std::string_view tacticalClass = {});

/// The progress after a deed: never less than before, never above the maximum.
int64_t progressAfter(const Value& row, int64_t before, const DeedDone& done);

/// The progress that the player's ships, upgrades and loading are worth as they are, and all of it for a
/// flight that is closed to him by now; 0 for other deeds.
int64_t progressOwned(const Game& game, const Player& player, const Value& row);

}  // namespace quennary::server
