#include "server/social/alerts/fleet.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <set>

#include "server/social/alerts/alerts.h"
#include "server/space/combat/combat.h"

namespace quennary::server {
namespace {

constexpr int64_t kFleetStay = 900'000;  // milliseconds
constexpr double kFleetScatter = 450;
constexpr std::string_view kFleetShips[] = {"captain", "gunner", "gunner", "raider", "raider", "burner"};

struct Fleet {
  std::set<int> ships;
  Value alert;
  int64_t leavesAt = 0;
};
struct Fleets {
  std::map<Sector*, Fleet> bySector;
};

}  // namespace

void sendFleet(Game& game, Sector& sector, const Value& alert) {
  Fleet& fleet = game.part<Fleets>().bySector[&sector];
  fleet.alert = alert.clone();
  fleet.leavesAt = game.now() + kFleetStay;
  const Value& place = sector.row["places"]["outpost"];
  const int danger = std::clamp(sector.row["danger_level"].number(), 1, 3);
  const auto around = [&](size_t axis) {
    return place.at(axis).real(Sector::kSize / 2) + chanceOf(game).real(-kFleetScatter, kFleetScatter);
  };
  const int faction = alert["attacking_faction"].number();
  const std::string guard = fmt::format("guard{}", faction);
  for (const std::string_view pirate : kFleetShips) {
    const Value& row = game.rules["npcs"][fmt::format("{}_{}", faction > 0 ? guard : pirate, danger)];
    fleet.ships.insert(game.world.send(sector, row, around(0), around(1)).id);
  }
}

void countFleetLoss(Game& game, const Destroyed& event) {
  auto& fleets = game.part<Fleets>().bySector;
  const auto found = fleets.find(&event.sector);
  if (found == fleets.end() || !found->second.ships.erase(event.victim.id) || !found->second.ships.empty())
    return;
  const Value& alert = found->second.alert;
  for (Player* pilot : std::vector(event.sector.room.users))
    if ((*pilot)["faction"] != alert["attacking_faction"]) awardAlert(game, *pilot, alert);
  fleets.erase(found);
}

void withdrawFleets(Game& game, int64_t now) {
  std::erase_if(game.part<Fleets>().bySector, [&](const auto& entry) {
    const auto& [sector, fleet] = entry;
    if (now < fleet.leavesAt) return false;
    for (const int id : fleet.ships)
      if (Entity* const ship = sector->find(id)) vanish(game, *sector, *ship);
    return true;
  });
}

}  // namespace quennary::server
