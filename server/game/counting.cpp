#include "server/game/counting.h"

#include <algorithm>
#include <iterator>

#include "server/game/game.h"
#include "server/progress/counters.h"

namespace quennary::server {
namespace {

constexpr std::string_view kDeedNames[] = {
    "kill",         "jump",       "destroy_outpost", "build_outpost", "defend",    "mine",
    "transfer",     "refine",     "produce",         "load",          "upgrade",   "upgrades",
    "use",          "shoot",      "send_bot",        "collect_bot",   "get_parts", "own_ship",
    "open_box",     "join_group", "play_match",      "kill_player",   "win_raid",  "earn_dp",
    "earn_credits", "missions"};
static_assert(std::size(kDeedNames) == size_t(Deed::missions) + 1);

}  // namespace

Value sectorDetails(const Value& sector) {
  return Value::object({{"danger", sector["danger_level"]},
                        {"strategy", sector["strategy"]},
                        {"material", sector["material"]}});
}

std::string_view DeedDone::name() const { return kDeedNames[size_t(deed)]; }

std::optional<Deed> deedNamed(std::string_view name) {
  const auto found = std::ranges::find(kDeedNames, name);
  if (found == std::end(kDeedNames)) return std::nullopt;
  return Deed(found - kDeedNames);
}

void count(Game& game, Player& player, Deed deed, int64_t amount, const Value& details) {
  if (amount > 0) game.announce(DeedDone{player, deed, amount, details});
}

}  // namespace quennary::server
