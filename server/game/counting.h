#pragma once

#include <array>
#include <cstdint>
#include <iterator>
#include <optional>
#include <string_view>

#include "base/value.h"

namespace quennary::server {

class Game;
class Player;

/// What tasks and achievements can count.
enum class Deed : uint8_t {
  kill,
  jump,
  destroyOutpost,
  buildOutpost,
  defend,
  mine,
  transfer,
  refine,
  produce,
  load,
  upgrade,   ///< the amount is the level reached
  upgrades,  ///< one for each finished upgrade
  use,
  shoot,
  sendBot,
  collectBot,
  getParts,
  ownShip,
  openBox,
  joinGroup,
  playMatch,
  killPlayer,
  winRaid,
  earnDp,
  earnCredits,
  missions,
};

struct DeedKind {
  std::string_view name;                         ///< in the field "counts"
  std::array<std::string_view, 5> details = {};  ///< that the field "filter" can ask for
};
/// In the order of Deed.
constexpr DeedKind kDeedKinds[] = {
    {"kill", {"danger", "boss"}},                                                 // boss: 0 or 1
    {"jump", {"danger", "strategy", "material"}},                                 // sectorDetails()
    {"destroy_outpost", {"danger", "strategy", "material", "group", "faction"}},  // group: 1 when in one
    {"build_outpost", {"danger"}},
    {"defend"},
    {"mine", {"danger", "material"}},
    {"transfer"},
    {"refine", {"material"}},           // the raw one
    {"produce", {"item", "category"}},  // itemDetails()
    {"load", {"item", "category"}},
    {"upgrade", {"what"}},  // upgradeKind()
    {"upgrades"},
    {"use", {"category"}},  // booster, nuclear, repair
    {"shoot", {"slot"}},
    {"send_bot"},
    {"collect_bot"},
    {"get_parts"},
    {"own_ship", {"size"}},
    {"open_box"},
    {"join_group"},
    {"play_match"},
    {"kill_player"},
    {"win_raid", {"difficulty"}},
    {"earn_dp"},
    {"earn_credits"},
    {"missions"},
};
static_assert(std::size(kDeedKinds) == size_t(Deed::missions) + 1);
std::optional<Deed> deedNamed(std::string_view name);

/// What a sector is to the filters.
Value sectorDetails(const Value& sector);

/// The event for features that keep count.
struct DeedDone {
  Player& player;
  Deed deed;
  int64_t amount;
  const Value& details;

  std::string_view name() const { return kDeedKinds[size_t(deed)].name; }
};

/// Reports what a player has done: `count(game, player, Deed::mine, 12, Value::object({{"danger", 2}}))`.
void count(Game& game, Player& player, Deed deed, int64_t amount = 1, const Value& details = {});

}  // namespace quennary::server
