#pragma once

#include <cstdint>
#include <string_view>

#include "base/value.h"

namespace quennary::server {

class Game;
class Player;

/// What tasks and achievements can count, named as their field "counts" names it. Behind each stand the
/// details that filters ask for.
enum class Deed : uint8_t {
  kill,            ///< danger, boss (0 or 1)
  jump,            ///< sectorDetails(): danger, strategy, material
  destroyOutpost,  ///< sectorDetails(), group (1 when in one), faction that held it
  buildOutpost,    ///< danger
  defend,
  mine,  ///< danger, material
  transfer,
  refine,    ///< material (the raw one)
  produce,   ///< item (its name), category
  load,      ///< item, category
  upgrade,   ///< what (starter, class, storage, miningbot ...); the amount is the level reached
  upgrades,  ///< one for each finished upgrade
  use,       ///< category (booster, nuclear, repair)
  shoot,     ///< slot
  sendBot,
  collectBot,
  getParts,
  ownShip,  ///< size
  openBox,
  joinGroup,
  playMatch,
  killPlayer,
  winRaid,  ///< difficulty
  earnDp,
  earnCredits,
  missions,
};

/// What a sector is to the filters.
Value sectorDetails(const Value& sector);

/// The event for features that keep count.
struct DeedDone {
  Player& player;
  Deed deed;
  int64_t amount;
  const Value& details;

  /// The deed as the data names it: "destroy_outpost".
  std::string_view name() const;
};

/// Reports what a player has done: `count(game, player, Deed::mine, 12, Value::object({{"danger", 2}}))`.
void count(Game& game, Player& player, Deed deed, int64_t amount = 1, const Value& details = {});

}  // namespace quennary::server
