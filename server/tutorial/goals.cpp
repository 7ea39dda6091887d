#include <algorithm>

#include "rules/items.h"
#include "rules/tutorial.h"
#include "server/game/game.h"
#include "server/players/ships.h"
#include "server/players/wallet.h"
#include "server/progress/achievements/achievements.h"
#include "server/progress/counters.h"
#include "server/progress/missions/missions.h"
#include "server/social/groups/groups.h"
#include "server/space/cargo/cargo.h"
#include "server/space/outposts/outposts.h"
#include "server/tutorial/tutorial.h"

// Goals are checked against the player's state wherever that is possible, and not by events, so that none is
// missed over a restart or because something was done too early.
namespace quennary::server {
namespace {

constexpr int kMoonstone = 98, kMoonglass = 302, kBomb = 66, kMultiBomb = 67;
constexpr int64_t kScarceAmmo = 100;  // a fifth of what the first ship begins with
constexpr int kMostSupplies = 4;      // for each goal, since they can be sold
constexpr int64_t kOutpostPrice = 150;
constexpr int64_t kCelebration = 10'000;  // milliseconds

bool isIn(const Player& player, std::string_view sector) {
  return player.sector && player.sector->row["name"].view() == sector;
}

bool isDocked(Game&, Player& player) { return player.docked(); }

bool holdsOutpostHere(const Player& player) {
  if (!player.sector || player.sector->row["kind"].view() != "pirate") return false;
  const Value outpost = outpostOf(*player.sector);
  return isStanding(outpost) && outpost["outpost_faction"].integer() == player["faction"].integer();
}

/// The first point sends the client home, the second is the arrival. An outpost that somebody else has built
/// counts too, because there may be none left to conquer.
bool isBackWithOutpost(Game& game, Player& player) {
  const bool holds = holdsOutpostHere(player);
  if (holds) completeMission(game, player, "defend_outpost");
  if (!hasCompletedMission(game, player, "defend_outpost")) return false;
  if (isDocked(game, player) || player.sector == &game.world.home(player)) return true;
  // The victory is to be seen where it was won.
  const bool celebrates =
      holds && game.now() < outpostOf(*player.sector)["construction_finished"].integer() + kCelebration;
  if (!celebrates && player["achievement_progress"]["t_money_1"].integer() == 0)
    advanceAchievement(game, player, "t_money_1");
  return false;
}

bool isAway(Game& game, Player& player) {
  return game.world.shipOf(player) && player.sector != &game.world.home(player);
}

/// A pilot who has lost the group out there, or flies with it where no outpost is to be taken, goes on
/// without the lesson, which has closed the gate.
bool hasFoughtInGroup(Game& game, Player& player) {
  const bool fights = groupOf(game, player) && player.sector && player.sector->row["kind"].view() == "pirate";
  return fights ? holdsOutpostHere(player) : isAway(game, player);
}

/// Who flies elsewhere has no mind to play a match. The mission tells how it is done, and a lesson that stays
/// open would keep the faction's alerts away for as long.
bool playsMatch(Game& game, Player& player) {
  const auto group = groupOf(game, player);
  return (group && group->isMatch()) || isAway(game, player);
}

struct Condition {
  std::string_view goal;
  bool (*holds)(Game& game, Player& player);
};
constexpr Condition kConditions[] = {
    {"t_money_1", isBackWithOutpost},
    {"tutorial_fly_to_moonstone_sector",
     [](Game&, Player& p) { return isIn(p, tutorial_rules::moonstoneSector(p["faction"].integer())); }},
    {"tutorial_collect_transfer_30", [](Game&, Player& p) { return p["transfer_processes"].empty(); }},
    {"tutorial_refine_moonstone_30", [](Game&, Player& p) { return !p["refining_processes"].empty(); }},
    {"tutorial_speed_up_refine", [](Game&, Player& p) { return p["refining_processes"].empty(); }},
    {"tutorial_produce_repairkit", [](Game&, Player& p) { return !p["production_processes"].empty(); }},
    {"tutorial_speed_up_production", [](Game&, Player& p) { return p["production_processes"].empty(); }},
    {"tutorial_enter_station", isDocked},
    {"tutorial_enter_station_2", isDocked},
    // Whoever flies off does without the rest. Left open, the lesson has each gate drop the ore unasked.
    {"tutorial_shop_buy_ammo", isAway},
    {"tutorial_install_ammo", isAway},
    {"tutorial_fightgroup_tutorial", hasFoughtInGroup},
    {"tutorial_create_fightgroup_mission", hasFoughtInGroup},
    {"tutorial_destroy_pirateoutpost",
     [](Game&, Player& p) { return hasCollectedMission(p, "defend_outpost") || holdsOutpostHere(p); }},
    {"tutorial_pvp_tutorial", playsMatch},
};

struct Supply {
  std::string_view goal;
  int item;
  int64_t amount;
};
constexpr Supply kSupplies[] = {
    {"tutorial_refine_moonstone_30", kMoonstone, 30},
    {"tutorial_produce_repairkit", kMoonglass, 12},
    {"tutorial_install_repairkit", item::kAssaultRepairKit1, 1},
    {"tutorial_install_ammo", item::kEnergyAmmo1, 100},  // the shop may have loaded all of it at once
};

}  // namespace

void checkGoal(Game& game, Player& player) {
  const auto condition = std::ranges::find(kConditions, currentGoal(player), &Condition::goal);
  if (condition == std::end(kConditions) || !condition->holds(game, player)) return;
  advanceAchievement(game, player, condition->goal, INT32_MAX);
  // The next goal may be reached already, and then its screen must not appear for a moment.
  if (currentGoal(player) != condition->goal) checkGoal(game, player);
}

void supplyGoal(Game& game, Player& player) {
  const std::string_view goal = currentGoal(player);
  const auto grants = [&](int64_t missing) {
    const int64_t given = player["goal_supplies"][goal].integer();
    if (missing <= 0 || given >= kMostSupplies) return false;
    player.entry("goal_supplies").set(goal, given + 1);
    return true;
  };
  if (const auto supply = std::ranges::find(kSupplies, goal, &Supply::goal); supply != std::end(kSupplies)) {
    const int64_t missing = supply->amount - stockOf(player, supply->item);
    if (grants(missing)) giveItems(player, supply->item, missing);
  } else if (goal == "t_money_1" && !hasCompletedMission(game, player, "defend_outpost")) {
    const int64_t missing = kOutpostPrice - player["credits"].integer();
    if (grants(missing)) giveMoney(player, Currency::credits, missing);
  } else if (goal == "tutorial_nuclear_launch" && isDocked(game, player)) {
    // Straight on board, for the launches that are left: the last is a multiple bomb.
    const int64_t left =
        game.rules["goals"][goal]["max_value"].integer() - player["achievement_progress"][goal].integer();
    Value ship = activeShip(player);
    for (const auto& [bomb, wanted] : {std::pair(kBomb, left - 1), std::pair(kMultiBomb, int64_t{1})}) {
      if (!grants(wanted - ship["ammo"][std::to_string(bomb)].integer())) continue;
      ship.entry("ammo").set(std::to_string(bomb), wanted);
      player.push({"onAmmoLoadedToShip",
                   Value::object({{"ship_id", ship["id"]}, {"item_type_id", bomb}, {"amount", wanted}})});
    }
  } else if (goal == "tutorial_transfer_moonstone_30" && game.world.shipOf(player)) {
    const int64_t missing = game.rules["goals"][goal]["max_value"].integer() -
                            activeShip(player)["cargo"][std::to_string(kMoonstone)].integer();
    if (player["transfer_processes"].empty() && grants(missing)) loadCargo(game, player, kMoonstone, missing);
  }
}

bool canDropBombs(Game& game, const Player& player) {
  for (const auto& [item, amount] : activeShip(player)["ammo"].entries())
    if (amount.integer() > 0 &&
        itemDetails(game.rules, Value(item).integer())["category"].view() == "nuclear")
      return true;
  return player["goal_supplies"]["tutorial_nuclear_launch"].integer() < kMostSupplies;
}

bool lacksAmmo(Game&, const Player& player) {
  int64_t owned = stockOf(player, item::kEnergyAmmo1);
  for (const Value& ship : player["ships"].items())
    owned += ship["ammo"][std::to_string(item::kEnergyAmmo1)].integer();
  return owned < kScarceAmmo;
}

std::string_view sectorOfGoal(const Player& player) {
  const std::string_view goal = currentGoal(player);
  if (goal == "tutorial_first_fight") return tutorial_rules::startSector(player["faction"].integer());
  if (goal == "tutorial_mine_moonstone_30" || goal == "tutorial_transfer_moonstone_30")
    return tutorial_rules::moonstoneSector(player["faction"].integer());
  return {};
}

}  // namespace quennary::server
