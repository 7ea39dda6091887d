/*
 * Finds the deed that a name stands for, builds the sector fields that filters ask for, and
 * announces what players did as an event; no tally is kept here.
 */
#include "server/game/counting.h"

#include <algorithm>

#include "server/game/game.h"

namespace quennary::server {

Value sectorDetails(const Value& sector) {
  return Value::object({{"danger", sector["danger_level"]},
                        {"strategy", sector["strategy"]},
                        {"material", sector["material"]}});
}

std::optional<Deed> deedNamed(std::string_view name) {
  const auto found = std::ranges::find(kDeedKinds, name, &DeedKind::name);
  if (found == std::end(kDeedKinds)) return std::nullopt;
  // The index is the enum's value, as both have the same order: "jump" at 1 gives Deed::jump.
  return Deed(found - kDeedKinds);
}

void count(Game& game, Player& player, Deed deed, int64_t amount, const Value& details) {
  if (amount > 0) game.announce(DeedDone{player, deed, amount, details});
}

}  // namespace quennary::server
