#include "server/pilots/autopilot.h"

#include <algorithm>
#include <cmath>

#include "server/game/game.h"
#include "server/players/ships.h"
#include "server/space/combat/combat.h"

namespace quennary::server {
namespace {

constexpr int64_t kNextShip = 6'000;  // milliseconds, about what a player spends on the death screen
constexpr int64_t kStepTime = 200, kSpecialPause = 3000;  // milliseconds
constexpr double kEscortDistance = 180, kEscortSight = 700, kFarEnemy = 1500;
constexpr double kFiringDistance = 0.7;  // of the weapon's range
constexpr double kCircleAhead = 0.5;     // radians; further than a ship flies in a step, or it would stop

bool holdIsFull(const Entity& ship) {
  int64_t carried = 0;
  activeShip(*ship.pilot)["cargo"].each([&](const Value& amount) { carried += amount.integer(); });
  return carried >= ship.record["cargospace"].integer();
}

const Value& weaponIn(const Entity& ship, int slot) { return ship.record["slot" + std::to_string(slot)]; }

bool hasCharge(const Entity& ship, int slot) {
  for (const auto& [id, ammo] : weaponIn(ship, slot)["ammoTypes"].entries())
    if (activeShip(*ship.pilot)["ammo"][id.view()].integer() > 0) return true;
  return false;
}

/// What `ship` may hit with that action and is nearest to `around`.
const Entity* nearestTarget(Game& game, const Entity& ship, const Entity& around, int action, double within) {
  const Sector& sector = *ship.pilot->sector;
  const Entity* nearest = nullptr;
  for (const auto& one : sector.entities()) {
    const double distance = distanceBetween(around, *one);
    if (distance >= within || one->record["shield"].integer() <= 0 ||
        !mayHit(game, sector, ship, *one, action))
      continue;
    within = distance;
    nearest = one.get();
  }
  return nearest;
}

/// Who attacks somebody near `around` and could hit `ship`, also if the ship must leave that one to others.
const Entity* attackerNear(Game& game, const Entity& ship, const Entity& around) {
  const Sector& sector = *ship.pilot->sector;
  const auto found = std::ranges::find_if(sector.entities(), [&](const auto& one) {
    return one->prey != 0 && distanceBetween(around, *one) < kEscortSight && mayHit(game, sector, *one, ship);
  });
  return found == sector.entities().end() ? nullptr : found->get();
}

}  // namespace

void Autopilot::ask(Game& game, const char* request, std::initializer_list<int64_t> numbers) const {
  Value values = Value::object();
  for (const int64_t number : numbers) values.set(std::to_string(values.size()), number);
  game.perform(*player, request, values, true);
}

void Autopilot::turnTo(Game& game, const Entity& ship, double x, double y) const {
  const int angle = ship.angleTo(x, y);
  if (angle != ship.angle) ask(game, "changeAngle", {angle});
}

bool Autopilot::approach(Game& game, const Entity& ship, double x, double y, double near) {
  const double across = std::clamp(x, 1.0, Sector::kSize - 1) - ship.x,
               down = std::clamp(y, 1.0, Sector::kSize - 1) - ship.y;
  const double distance = std::hypot(across, down), left = std::max(0.0, distance - near);
  if (left < 1 && !moving_) return true;
  // Ships of players send a point with the moment at which they will be there.
  const double step = std::min(left, ship.speed() * kStepTime / 1000);
  const double part = distance > 0 ? step / distance : 0;
  moving_ = step < left;
  if (step > 0) turnTo(game, ship, x, y);
  ask(game, "moveShipTo",
      {std::lround(ship.x + across * part), std::lround(ship.y + down * part), game.now() + kStepTime,
       !moving_});
  return !moving_;
}

void Autopilot::circle(Game& game, const Entity& ship, const Entity& around, double distance) {
  const double side = std::atan2(ship.y - around.y, ship.x - around.x) + kCircleAhead;
  approach(game, ship, around.x + std::cos(side) * distance, around.y + std::sin(side) * distance);
}

void Autopilot::roam(Game& game, const Entity& ship, int64_t now) {
  if (now < restsUntil_ || (toX_ >= 0 && !approach(game, ship, toX_, toY_))) return;
  toX_ = chance_.real(500, Sector::kSize - 500);
  toY_ = chance_.real(500, Sector::kSize - 500);
  restsUntil_ = now + chance_.whole(0, 4000);
}

void Autopilot::useSpecials(Game& game, const Entity& ship, const Entity& enemy) {
  if (game.now() < nextSpecial_) return;
  const double shield = ship.record["shield"].real() / ship.record["maxshield"].real();
  const auto lacks = [&](std::string_view modifier) { return !hasModifier(game, ship, modifier); };
  const std::pair<int, bool> wishes[] = {
      {WeaponSlot::DEVICE_REPAIRKIT, shield < 0.5},
      {WeaponSlot::BOOSTER_SHIELD, shield < 0.75 && lacks(ModifierName::shield)},
      {WeaponSlot::BOOSTER_DAMAGE, firesAt_ != 0 && lacks(ModifierName::damage)},
      {WeaponSlot::BOOSTER_SPEED, distanceBetween(ship, enemy) > kFarEnemy && lacks(ModifierName::speed)}};
  for (const auto& [slot, wanted] : wishes) {
    if (!wanted || !hasCharge(ship, slot)) continue;
    ask(game, "doAction", {slot});
    nextSpecial_ = game.now() + kSpecialPause;  // it may have been refused while it cools
  }
}

void Autopilot::engage(Game& game, const Entity& ship, const Entity& target, int slot) {
  const Value& weapon = weaponIn(ship, slot);
  const double range = WeaponRange::of(weapon["range_type"].view(), weapon["max_range_base"].number()).max;
  if (slot != WeaponSlot::DEVICE_MINING) {
    circle(game, ship, target, range * kFiringDistance);
    useSpecials(game, ship, target);
  } else if (approach(game, ship, target.x, target.y, range * kFiringDistance)) {
    turnTo(game, ship, target.x, target.y);
  }
  if (distanceBetween(ship, target) > range) return ceaseFire(game);
  if (firesAt_ == target.id && firedSlot_ == slot && firesIn_ == player->sector) return;
  firesAt_ = target.id;
  firedSlot_ = slot;
  firesIn_ = player->sector;
  ask(game, "setTargetAndStartAutofire", {target.id, slot});  // last, because its shot may end the target
}

void Autopilot::ceaseFire(Game& game) {
  if (std::exchange(firesAt_, 0) != 0) ask(game, "stopAutofiring");
}

const Entity* Autopilot::chooseTarget(Game& game, const Entity& ship) const {
  constexpr double kAnywhere = 2 * Sector::kSize;
  const Entity* const named = order.target ? player->sector->find(order.target) : nullptr;
  switch (order.task) {
    case Order::fight:
      return named && mayHit(game, *player->sector, ship, *named) ? named : nullptr;
    case Order::follow:
      return named ? nearestTarget(game, ship, *named, 1, kEscortSight) : nullptr;
    case Order::hunt:
      return nearestTarget(game, ship, ship, 1, kAnywhere);
    case Order::mine:
      if (holdIsFull(ship)) return nullptr;
      return nearestTarget(game, ship, named ? *named : ship, ActionId::mining, kAnywhere);
    default:
      return nullptr;
  }
}

void Autopilot::step(Game& game, int64_t now) {
  const Entity* const ship = game.world.shipOf(*player);
  if (!ship) {
    firesAt_ = 0;
    if (nextShipAt_ == 0) nextShipAt_ = now + kNextShip;
    if (now >= nextShipAt_ && !player->docked()) ask(game, "resetShipAfterDeath");
    return;
  }
  nextShipAt_ = 0;
  if (order.sector && order.sector != player->sector) return game.world.arrive(*player, *order.sector);
  if (ship->isHidden()) ask(game, "setShipReady");
  if (isSpectator(*ship)) return;

  if (const Entity* const target = chooseTarget(game, *ship))
    return engage(game, *ship, *target,
                  order.task == Order::mine ? WeaponSlot::DEVICE_MINING : WeaponSlot::WEAPON_ENERGY);
  ceaseFire(game);
  const Entity* const named = order.target ? player->sector->find(order.target) : nullptr;
  bool done = false;
  if (order.task == Order::roam || order.task == Order::hunt) {
    roam(game, *ship, now);
  } else if (order.task == Order::go) {
    done = approach(game, *ship, order.x, order.y);
  } else if (order.task == Order::follow && named) {
    const double place = std::hypot(order.x, order.y);
    if (const Entity* const attacker = attackerNear(game, *ship, *named)) {
      circle(game, *ship, *named, place > 0 ? place : kEscortDistance);
      useSpecials(game, *ship, *attacker);
    } else {
      approach(game, *ship, named->x + order.x, named->y + order.y, place > 0 ? 0 : kEscortDistance);
    }
  } else {
    approach(game, *ship, ship->x, ship->y);  // stops
    done = (order.task == Order::fight && !named) || (order.task == Order::mine && holdIsFull(*ship));
  }
  if (done) order.task = Order::stay;
}

}  // namespace quennary::server
