#include <algorithm>
#include <cmath>

#include "rules/items.h"
#include "server/game/counting.h"
#include "server/game/game.h"
#include "server/players/ships.h"
#include "server/players/wallet.h"
#include "server/space/cargo/cargo.h"
#include "server/space/combat/fight_state.h"
#include "server/space/combat/generators.h"

// What comes of a fight: who is after whom, what a victory brings, and what a defeat costs.
namespace quennary::server {
namespace {

constexpr double kSight = 1.4;     // of its range: how far a pirate sees
constexpr double kGivesUp = 1500;  // units from home
constexpr double kHunterCredits = 2, kHunterExperience = 1.33;
constexpr double kLeastSight = 440;  // units, for those who attack from close by

void loseShip(Game& game, Player& player, Sector& sector) {
  loseCargo(game, player);
  Value ship = activeShip(player);
  const int64_t full = ship["full_maxshield"].integer();
  if (ship["blueprint"].integer() != item::kStarterShip)  // that one never wears
    ship.set("maxshield", std::max(full / 2, ship["maxshield"].integer() - full / 10));
  ship.set("shield", ship["maxshield"].integer() / 2);
  // Whoever leaves the game now comes back at home too.
  player.set("room", game.world.home(player).row["name"]);
  const Fighter::Life life =
      game.part<Combat>().fighters[player.uid].life.value_or(Fighter::Life::of(player));
  const Value statistic = Value::object(
      {{"earn_xp", std::max<int64_t>(0, player["xp"].integer() - life.xpAtStart)},
       {"earned_domination_points", std::max<int64_t>(0, player["dp"].integer() - life.dpAtStart)},
       {"earned_credits", life.credits}});
  player.push(
      {"onShipActivityStatistic", Value::object({{"sector", sector.row["name"]}, {"statistic", statistic}})});
}

Entity* choosePrey(Game& game, Sector& sector, const Entity& ship) {
  if (std::hypot(ship.x - ship.homeX, ship.y - ship.homeY) > kGivesUp) return nullptr;
  Entity* const prey = ship.prey ? sector.find(ship.prey) : nullptr;
  if (prey && mayHit(game, sector, ship, *prey)) return prey;
  const double sight = std::max(kLeastSight, ship.kind["range"].real() * kSight);
  for (const auto& other : sector.entities())
    if (other->pilot && distanceBetween(ship, *other) < sight && mayHit(game, sector, ship, *other))
      return other.get();
  return nullptr;
}

}  // namespace

Fighter::Life Fighter::Life::of(const Player& player) {
  return {player["xp"].integer(), player["dp"].integer()};
}

bool resetShip(Call& call) {
  // A second request, after an answer that was lost, finds the ship there already.
  if (!call.game.world.shipOf(call.player))
    call.game.world.arrive(call.player, call.game.world.home(call.player));
  call.reply();
  return true;
}

void reward(Game& game, Sector& sector, const Entity& victim, const Entity& by, Player& winner,
            Value& shown) {
  // TODO(social/pvp): the reward for destroying a pilot's ship.
  if (!victim.kind.isObject()) return;
  const Entity* const ship = game.world.shipOf(winner);
  const bool hunter = hasRented(game, winner, item::kPirateHunter);
  const double bonus =
      ship ? generatorBonus(game.rules, ship->record, GeneratorType::NUCLEARSHIELD_ITEM_TYPE) : 0;
  const int64_t credits = std::llround(victim.kind["credits"].real() * (hunter ? kHunterCredits : 1));
  const int64_t xp = std::llround(victim.kind["xp"].real() * (hunter ? kHunterExperience : 1) * (1 + bonus));
  const int64_t dp = victim.kind["dp"].integer();
  giveMoney(winner, Currency::credits, credits);
  count(game, winner, Deed::earnCredits, credits);
  giveExperience(game, winner, xp);
  giveDomination(game, winner, dp);
  count(game, winner, Deed::kill, 1,
        Value::object({{"danger", victim.kind["danger"].integer(sector.row["danger_level"].integer())},
                       {"boss", victim.kind["boss"].integer()}}));
  if (winner.uid != by.id) return;  // whoever only came last is told of no reward
  shown.set(Rewards::CREDITS, credits);
  shown.set(Rewards::XP, xp);
  shown.set(Rewards::DP, dp);
}

void vanish(Game& game, Sector& sector, Entity& npc) { wreck(game, sector, npc, false); }

void wreck(Game& game, Sector& sector, Entity& victim, bool explodes) {
  Combat& combat = game.part<Combat>();
  if (victim.pilot) loseShip(game, *victim.pilot, sector);
  if (victim.comesBack > 0) {
    // It returns as it was before anything changed it.
    while (!fighterOf(game, victim).modifiers.empty())
      removeModifier(game, sector, victim,
                     std::string(fighterOf(game, victim).modifiers.back().modifier.name));
    victim.record.erase("target");
    combat.returns.push_back({&sector, victim, game.now() + victim.comesBack * 1000});
  }
  combat.fighters.erase(victim.id);
  sector.remove(victim.id, explodes);
}

void hunt(Game& game, Sector& sector, int64_t now) {
  std::vector<int> hunters;
  for (const auto& one : sector.entities())
    if (one->kind.has("attack")) hunters.push_back(one->id);
  for (const int id : hunters) {
    Entity* const ship = sector.find(id);
    if (!ship) continue;  // an earlier one has ended it
    Entity* const prey = choosePrey(game, sector, *ship);
    ship->prey = prey ? prey->id : 0;
    if (const int before = ship->record["target"].number(); before != ship->prey) {
      ship->record.set("target", ship->prey);
      sector.push({prey ? ServerMessage("onSetTarget") : "onUnsetTarget",
                   Value::object({{"2", id}, {"3", prey ? prey->id : before}})});
    }
    int64_t readyAt = fighterOf(game, *ship).readyAt[WeaponSlot::WEAPON_ENERGY];
    if (!prey || now < readyAt || isSilenced(game, *ship)) continue;

    bool handled = false;
    game.announce(NpcAttack{sector, *ship, *prey, readyAt, handled});
    if (const Entity* const still = sector.find(id))
      fighterOf(game, *still).readyAt[WeaponSlot::WEAPON_ENERGY] = readyAt;
  }
}

}  // namespace quennary::server
