#include <algorithm>
#include <cmath>

#include "server/game/game.h"
#include "server/players/ships.h"
#include "server/space/combat/combat.h"

// What isn't aimed at somebody: boosters for the own ship, and bombs for a place.
namespace quennary::server {
namespace {

constexpr int kRepairs = 9, kBlasts = 33;
constexpr int64_t kJammed = 4000;                 // milliseconds
constexpr double kThrowers[] = {1, 1, 2.3, 5.3};  // by the ship's size

bool isBomb(const Load& load) { return load.weapon.has("radius"); }

/// Nothing of it fires for a while.
void jam(Game& game, int ship) {
  for (const int slot : {1, 2, 3}) {
    int64_t& readyAt = game.part<Combat>().readyAt[ship][slot];
    readyAt = std::max(readyAt, game.now() + kJammed);
  }
}

}  // namespace

double boost(Game& game, int ship, int slot) {
  const auto& all = game.part<Combat>().boosts;
  const auto own = all.find(ship);
  if (own == all.end()) return 0;
  for (const Combat::Boost& one : own->second)
    if (one.slot == slot && one.until > game.now()) return one.part;
  return 0;
}

bool startBooster(Game& game, Player& player, Entity& ship, int slot) {
  const auto load = loaded(game, player, ship, slot);
  if (!load || !load->weapon.has("modifier")) return false;
  const Value about = spend(game, player, ship, *load);
  const double part = load->power() / 100;
  const int64_t until = game.now() + load->ammo["duration"].integer();
  auto& boosts = game.part<Combat>().boosts[ship.id];
  std::erase_if(boosts,
                [&](const Combat::Boost& one) { return one.slot == slot || one.until <= game.now(); });
  boosts.push_back({slot, part, until});

  Value change = Value::object({{"booster_start", 1},
                                {"name", load->weapon["modifier"]},
                                {"effectId", load->ammo["effectId"]},
                                {"endTime", until},
                                {"cool_again", about["weapon_cool_again_at"]},
                                {"modifiedValues", ""}});
  if (slot == kSpeedBooster) {
    change.set("modifiedValues", "speed");
    change.set("speed", ship.record["speed_base"].real() * (1 + part));
  }
  if (slot == kCloak) game.world.setReady(player, 0, until);
  player.sector->push({"onDoAction", Value::object({{"action_id", 0},
                                                    {"targeter", ship.id},
                                                    {"target", ship.id},
                                                    {"sequence_no", ++game.part<Combat>().number},
                                                    {"targeter_values", about},
                                                    {"target_values", change}})});
  return true;
}

bool throwBomb(Call& call) {
  Game& game = call.game;
  Entity* const ship = game.world.shipOf(call.player);
  const auto load = ship ? loaded(game, call.player, *ship, int(call.number(0))) : std::nullopt;
  if (!load || !isBomb(*load)) return false;
  // No further than it flies.
  const double across = double(call.number(1)) - ship->x, down = double(call.number(2)) - ship->y;
  const double part =
      std::min(1.0, load->weapon["max_range"].real() / std::max(1.0, std::hypot(across, down)));
  const Combat::Bomb bomb{call.player.sector,    ship->id, ship->x + across * part,
                          ship->y + down * part, *load,    game.now() + load->ammo["duration"].integer(1000)};
  game.world.setReady(call.player, 1);
  bomb.sector->push(
      {"onDoAction", Value::object({{"action_id", kBlasts},
                                    {"targeter", ship->id},
                                    {"target", -1},
                                    {"sequence_no", ++game.part<Combat>().number},
                                    {"targeter_values", spend(game, call.player, *ship, *load)},
                                    {"target_values", Value::object({{"effectId", load->ammo["effectId"]},
                                                                     {"x", bomb.x},
                                                                     {"y", bomb.y},
                                                                     {"explosionTime", bomb.at}})}})});
  game.part<Combat>().bombs.push_back(bomb);
  return true;
}

void explode(Game& game, const Combat::Bomb& bomb) {
  Entity* const by = bomb.sector->find(bomb.by);
  if (!by) return;  // nobody pays for it any more
  const int action = bomb.load.ammo["actionId"].number();
  const double radius = bomb.load.weapon["radius"].real();
  const std::string_view kind = bomb.load.weapon["name"].view();
  std::vector<int> hit;
  for (const auto& one : bomb.sector->entities())
    if (std::hypot(one->x - bomb.x, one->y - bomb.y) <= radius &&
        mayHit(*bomb.sector, *by, *one, action == kRepairs ? kRepairs : 1))
      hit.push_back(one->id);
  for (const int id : hit) {
    Entity* const target = bomb.sector->find(id);
    if (!target) continue;
    const double power = bomb.load.power() * kThrowers[std::clamp(by->record["size"].number(), 0, 3)];
    if (kind.starts_with("emp")) jam(game, id);
    strike(game, *bomb.sector, *by, *target,
           {.power = action == kRepairs ? -power : power, .action = action, .effect = "604"});
  }
}

}  // namespace quennary::server
