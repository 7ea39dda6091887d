#include "server/space/world/sector.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace quennary::server {
namespace {

constexpr double kStep = 0.2;  // seconds between two points of a ship without a pilot
constexpr double kRoam = 500;
constexpr double kCircling = 0.08;  // radians in a step, slow enough to keep the aim on it
constexpr int kMostMoveKeys = 600;  // in one report, because clients search it for each key

/// "0", "1", ...: made once, since reports have six keys for every ship.
const Text& numberKey(size_t number) {
  thread_local std::vector<Text> keys;
  while (keys.size() <= number) keys.emplace_back(std::to_string(keys.size()));
  return keys[number];
}

double within(double place) { return std::clamp(place, 1.0, Sector::kSize - 1); }

/// Hunters keep further from large ships, or they would vanish under them.
double fightingDistance(const Entity& hunter, const Entity& prey) {
  if (hunter.kind["attack"].view() == "ram") return 0;
  return hunter.kind["range"].real() * (0.5 + 0.1 * prey.record["size"].real(1));
}

}  // namespace

int Entity::angleTo(double pointX, double pointY) const {
  return int(std::lround(std::atan2(pointY - y, pointX - x) / std::numbers::pi * kTurn / 2) + kTurn) % kTurn;
}

void Entity::place(double newX, double newY) {
  x = newX;
  y = newY;
  record.set("posx", x);
  record.set("posy", y);
}

void Entity::turn(int newAngle) {
  angle = newAngle;
  record.set("angle", angle);
}

Value recordForOthers(const Entity& entity) {
  if (!entity.pilot) return entity.record;
  Value seen = Value::object();
  for (const auto& [key, value] : entity.record.entries()) {
    if (key == "slot1" || key == "slot2") {
      Value gun = Value::object();
      for (const char* same : {"itemTypeId", "range_type", "max_range_base"}) gun.add(same, value[same]);
      seen.add(key, gun);
    } else if (key != "blueprint" && key != "ammo" && !(key.view().starts_with("slot") && value.isObject())) {
      seen.add(key, value);
    }
  }
  for (const char* same : {"short_range_max_2", "long_range_max_2"}) seen.set(same, (*entity.pilot)[same]);
  return seen;
}

Entity* Sector::find(int id) const {
  for (const auto& entity : entities_)
    if (entity->id == id) return entity.get();
  return nullptr;
}

Entity& Sector::add(std::unique_ptr<Entity> entity) {
  entities_.push_back(std::move(entity));
  Entity& added = *entities_.back();
  if (!room.users.empty())
    push({"onAddShip", Value::object({{"ship", recordForOthers(added)}})}, added.pilot);
  return added;
}

void Sector::remove(int id, bool destroyed) {
  if (std::erase_if(entities_, [&](const auto& entity) { return entity->id == id; }))
    push({"onRemoveShip", Value::object({{"ship", id}, {"dead", destroyed ? 1 : 0}})});
}

void Sector::moved(Entity& ship, double x, double y, int angle, bool stops, int64_t when) {
  ship.place(within(x), within(y));
  ship.turn(angle);
  ship.turned = false;
  for (const int64_t field : {int64_t(ship.id), int64_t(std::lround(ship.x)), int64_t(std::lround(ship.y)),
                              int64_t(angle), int64_t(stops), when})
    moves_.add(numberKey(size_t(movesKey_++)), field);
  if (movesKey_ > kMostMoveKeys) report();
}

void Sector::teleport(Entity& ship, double x, double y, int64_t now) {
  report();  // older points must not arrive after the leap
  moved(ship, x, y, ship.angle, true, now);
  push({"onPlayerTeleported", Value::object({{"id", ship.id}, {"x", ship.x}, {"y", ship.y}})});
}

void Sector::turned(Entity& ship, int angle) {
  ship.turn(angle);
  ship.turned = true;
}

void Sector::report() {
  if (!moves_.isNone()) push({"onMoveShip", std::exchange(moves_, {})});
  movesKey_ = 2;
  // Pilots turn last, when they have stopped.
  for (const auto& ship : entities_)
    if (std::exchange(ship->turned, false))
      push({"onChangeAngle", Value::object({{"2", ship->id}, {"3", ship->angle}})}, ship->pilot);
}

void Sector::stroll(int64_t now, Random& chance) {
  for (const auto& ship : entities_) {
    if (ship->pilot || ship->held || ship->speed() <= 0) continue;
    if (now < ship->restsUntil && !ship->prey) continue;
    const Entity* const prey = ship->prey ? find(ship->prey) : nullptr;
    if (prey) {
      // Each hunter takes its own side of the prey, so that they don't overlap.
      double side = ship->id % 8 * std::numbers::pi / 4;
      const double distance = fightingDistance(*ship, *prey);
      if (ship->kind["circles"].flag())
        side = std::atan2(ship->y - prey->y, ship->x - prey->x) + (ship->id % 2 ? kCircling : -kCircling);
      ship->toX = within(prey->x + std::cos(side) * distance);
      ship->toY = within(prey->y + std::sin(side) * distance);
    } else if (ship->stopped) {
      ship->toX = within(ship->homeX + chance.real(-kRoam, kRoam));
      ship->toY = within(ship->homeY + chance.real(-kRoam, kRoam));
    }
    const double across = ship->toX - ship->x, down = ship->toY - ship->y;
    const double distance = std::hypot(across, down), step = ship->speed() * kStep;
    ship->stopped = distance <= step;
    if (ship->stopped && !prey) ship->restsUntil = now + chance.whole(1000, 6000);
    const double part = ship->stopped ? 1 : step / distance;
    moved(*ship, ship->x + across * part, ship->y + down * part, ship->angleTo(ship->toX, ship->toY),
          ship->stopped, now + int64_t(kStep * 1000));
  }
}

}  // namespace quennary::server
