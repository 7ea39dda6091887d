#include <algorithm>
#include <cmath>

#include "server/game/game.h"
#include "server/players/ships.h"
#include "server/players/wallet.h"
#include "server/space/cargo/cargo.h"
#include "server/space/combat/combat.h"

// What comes of a fight: who is after whom, what a victory brings, and what a defeat costs.
namespace quennary::server {
namespace {

constexpr int64_t kNextShip = 6'000;  // milliseconds
constexpr double kSight = 1.4;        // of its range: how far a pirate sees
constexpr double kGivesUp = 1500;     // units from home

/// Who has dealt most damage gets the reward, whoever came last.
Player* winnerOf(Game& game, int victim) {
  const auto& damage = game.part<Combat>().damage[victim];
  const auto most = std::max_element(damage.begin(), damage.end(),
                                     [](const auto& a, const auto& b) { return a.second < b.second; });
  return most == damage.end() ? nullptr : game.players.byUid(most->first);
}

void loseShip(Game& game, Player& player, Sector& sector) {
  loseCargo(game, player);
  player.change();
  Value ship = activeShip(player);
  const int64_t full = ship["full_maxshield"].integer();
  // The starter ship never wears.
  if (ship["blueprint"].integer() != 1)
    ship.set("maxshield", std::max(full / 2, ship["maxshield"].integer() - full / 10));
  ship.set("shield", ship["maxshield"].integer() / 2);
  player.push({"onShipActivityStatistic", Value::object({{"sector", sector.row["name"]}})});
  game.part<Combat>().lost.push_back({player.uid, game.now() + kNextShip});
}

}  // namespace

void destroy(Game& game, Sector& sector, Entity& victim, const Entity& by, Value& reward) {
  Combat& combat = game.part<Combat>();
  Player* const winner = winnerOf(game, victim.id);
  combat.damage.erase(victim.id);
  combat.lastHit.erase(victim.id);
  combat.held.erase(victim.id);
  combat.boosts.erase(victim.id);
  if (victim.pilot) loseShip(game, *victim.pilot, sector);
  if (victim.comesBack > 0) combat.returns.push_back({&sector, victim, game.now() + victim.comesBack * 1000});
  for (const auto& other : sector.entities())
    if (other->prey == victim.id) other->prey = 0;
  if (!winner || !victim.kind.isObject()) return;
  const int64_t credits = victim.kind["credits"].integer(), xp = victim.kind["xp"].integer(),
                dp = victim.kind["dp"].integer();
  giveMoney(*winner, Money::credits, credits);
  giveExperience(game, *winner, xp);
  giveDomination(game, *winner, dp);
  if (winner->uid != by.id) return;  // whoever came last is told of no reward
  reward.set("credits_ship_reward", credits);
  reward.set("xp_ship_reward", xp);
  reward.set("domination_points_ship_reward", dp);
}

void hunt(Game& game, Sector& sector, int64_t now) {
  Combat& combat = game.part<Combat>();
  std::vector<int> hunters;
  for (const auto& one : sector.entities())
    if (one->kind.isObject() && one->kind["power"].real() > 0) hunters.push_back(one->id);
  for (const int id : hunters) {
    Entity* const ship = sector.find(id);
    if (!ship) continue;  // an earlier one has ended it
    const double range = ship->kind["range"].real(300);
    Entity* prey = ship->prey ? sector.find(ship->prey) : nullptr;
    const bool far = std::hypot(ship->x - ship->homeX, ship->y - ship->homeY) > kGivesUp;
    if (prey && (far || prey->record["ready"].integer() != 1)) prey = nullptr;
    for (const auto& other : sector.entities()) {
      if (prey || far) break;
      const bool seen = other->pilot && other->record["ready"].integer() == 1 &&
                        other->record["faction"] != ship->record["faction"];
      if (seen && std::hypot(other->x - ship->x, other->y - ship->y) < range * kSight) prey = other.get();
    }
    if (const int before = std::exchange(ship->prey, prey ? prey->id : 0); before != ship->prey)
      sector.push({ship->prey ? ServerMessage("onSetTarget") : "onUnsetTarget",
                   Value::object({{"2", ship->id}, {"3", ship->prey ? ship->prey : before}})});
    int64_t& readyAt = combat.readyAt[ship->id][1];
    if (!prey || now < readyAt || std::hypot(prey->x - ship->x, prey->y - ship->y) > range) continue;
    readyAt = now + ship->kind["cooldown"].integer(1500);
    strike(game, sector, *ship, *prey,
           {.power = ship->kind["power"].real() * combat.chance.real(0.9, 1.1), .effect = "402"});
  }
}

}  // namespace quennary::server
