#include <algorithm>
#include <cmath>

#include "server/game/game.h"
#include "server/space/combat/fight_state.h"
#include "server/space/objects/areas.h"

// Whom the ships without a pilot are after.
namespace quennary::server {
namespace {

constexpr double kSight = 1.4;                      // of its range: how far a pirate sees
constexpr double kLeastSight = 440;                 // units, for those who attack from close by
constexpr double kGivesUp = 1500, kBackHome = 700;  // units from home
constexpr int64_t kAnger = 5000;                    // milliseconds after a hit

/// A ship that was lured too far flies all the way back, or it would turn round at the limit again and again.
/// One that is shot at always fights, wherever it and its enemy are.
Entity* choosePrey(Game& game, Sector& sector, Entity& ship) {
  Fighter& fighter = fighterOf(game, ship);
  const bool angry = game.now() - fighter.lastHit < kAnger;
  const double away = std::hypot(ship.x - ship.homeX, ship.y - ship.homeY);
  fighter.retreats = !angry && away > (fighter.retreats ? kBackHome : kGivesUp);
  if (fighter.retreats) {
    ship.toX = ship.homeX;
    ship.toY = ship.homeY;
    ship.stopped = false;
    return nullptr;
  }
  const auto sees = [&](const Entity& other) {
    return mayHit(game, sector, ship, other) && (angry || !isInMist(game, other));
  };
  Entity* const prey = ship.prey ? sector.find(ship.prey) : nullptr;
  if (prey && sees(*prey)) return prey;
  const double sight = std::max(kLeastSight, ship.kind["range"].real() * kSight);
  for (const auto& other : sector.entities())
    if (other->pilot && distanceBetween(ship, *other) < sight && sees(*other)) return other.get();
  return nullptr;
}

}  // namespace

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
