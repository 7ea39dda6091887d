#include "server/space/combat/combat.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/ships.h"
#include "server/players/wallet.h"
#include "server/space/cargo/cargo.h"

namespace quennary::server {
namespace {

constexpr int kMining = 3, kRepairkit = 6;
constexpr int kRepairs = 9, kMines = 13;
constexpr double kHandicap = 60;   // units that lag may cost whoever fires
constexpr int64_t kQuiet = 8'000;  // milliseconds without a hit until shields grow again

std::string slotKey(int slot) { return fmt::format("slot{}", slot); }

int gradeOf(const Value& ship, int slot) {
  const char* kind = slot == 1            ? "energy"
                     : slot == 2          ? "missile"
                     : slot == kRepairkit ? "repairkit"
                                          : nullptr;
  return kind ? ship[fmt::format("{}_ammo_grade", kind)].number() : 0;
}

double reach(const Value& weapon, const Value& ship) {
  const double range = weapon["max_range_base"].real() * ship["range_value"].real(1);
  return weapon["range_type"].view() == "c" ? range * 0.7 : range;
}

/// Full up to four fifths of the range, half at its end.
double atDistance(double distance, double range) {
  return distance <= range * 0.8 ? 1 : std::clamp(1 - (distance / range - 0.8) * 2.5, 0.5, 1.0);
}

/// Fires the weapon of a slot once, if it is ready and there is somebody to hit.
void fire(Game& game, Player& player, Combat::Trigger& trigger) {
  Combat& combat = game.part<Combat>();
  Entity* const ship = game.world.shipOf(player);
  const auto load = ship ? loaded(game, player, *ship, trigger.slot) : std::nullopt;
  if (!load) return;
  const Value& ammo = load->ammo;
  const int action = ammo["actionId"].number(1);
  Entity* const target = trigger.slot == kRepairkit ? ship : player.sector->find(trigger.target);
  const double distance = target ? std::hypot(target->x - ship->x, target->y - ship->y) : 0;
  const double range = reach(load->weapon, ship->record);
  const bool hits = target == ship ? action == kRepairs
                                   : target && distance <= range + kHandicap &&
                                         mayHit(*player.sector, *ship, *target, action);
  if (!hits && trigger.slot == kMining) return;

  Value about = spend(game, player, *ship, *load);
  if (!hits) {
    about.set("missed_shoot", target ? 1 : 0);
    about.set("missed_shoot_angle", trigger.angle);
    player.sector->push(
        {"onDoAction", Value::object({{"action_id", action},
                                      {"targeter", ship->id},
                                      {"target", target ? target->id : -1},
                                      {"sequence_no", ++combat.number},
                                      {"targeter_values", about},
                                      {"target_values", Value::object({{"effectId", ammo["effectId"]}})}})});
    return;
  }
  Shot shot{.power = load->power(), .action = action, .effect = ammo["effectId"], .about = about};
  if (action == kMines) {
    const int64_t mined =
        std::min<int64_t>(ship->record["mining_power"].integer(6), target->record["shield"].integer());
    const std::string type = target->record["type"].text();
    for (const Value& item : game.rules["items"].rows().items()) {
      std::string name = "asteroid_" + item["name"].text();
      for (char& letter : name) letter = char(std::tolower(uint8_t(letter)));
      if (name == type) loadCargo(game, player, item["id"].integer(), mined);
    }
    shot.about.set("raided", mined);
    shot.power = double(mined);
  } else {
    shot.power *= ship->record["damage_value"].real(1) * atDistance(distance, range) *
                  combat.chance.real(0.9, 1.1) * (1 + boost(game, ship->id, kDamageBooster));
    shot.critical = action != kRepairs && combat.chance.real() < 0.05;
    if (shot.critical) shot.power *= 1.5;
    if (action == kRepairs) shot.power = -shot.power;
  }
  strike(game, *player.sector, *ship, *target, shot);
}

bool hold(Call& call, int target, int angle, int slot) {
  if (slot < 1 || slot > kMining) return false;
  Entity* const ship = call.game.world.shipOf(call.player);
  if (!ship) return false;
  // Whoever fires has come out of hiding.
  call.game.world.setReady(call.player, 1);
  auto& trigger = call.game.part<Combat>().held[ship->id] = {slot, target, angle};
  fire(call.game, call.player, trigger);
  return true;
}

bool fireAt(Call& call) { return hold(call, int(call.number(0)), 0, int(call.number(1))); }
bool fireAhead(Call& call) {
  return hold(call, int(call.number(0)), int(call.number(1)), int(call.number(2)));
}
bool stopFiring(Call& call) {
  call.game.part<Combat>().held.erase(call.player.uid);
  return true;
}
/// Once: repair kits and boosters.
bool use(Call& call) {
  Combat::Trigger once{int(call.number(0)), call.player.uid, 0};
  Entity* const ship = call.game.world.shipOf(call.player);
  if (!ship) return false;
  if (once.slot != kRepairkit) return startBooster(call.game, call.player, *ship, once.slot);
  fire(call.game, call.player, once);
  return true;
}
bool load(Call& call) {
  Value ship = activeShip(call.player);
  const int slot = int(call.number(0));
  const char* const kind = slot == 1 ? "energy_ammo_grade" : slot == 2 ? "missile_ammo_grade" : nullptr;
  const Entity* const entity = call.game.world.shipOf(call.player);
  if (!kind || !entity) return false;
  const Value& ammo = entity->record[slotKey(slot)]["ammoTypes"][call.text(1)];
  if (ammo.isNone()) return false;
  call.player.change();
  ship.set(kind, ammo["grade"]);
  return true;
}

void tick(Game& game, int64_t now) {
  Combat& combat = game.part<Combat>();
  const auto held = combat.held;  // a kill may end others
  for (auto [id, trigger] : held) {
    Player* const player = game.players.byUid(id);
    const Entity* const ship = player ? game.world.shipOf(*player) : nullptr;
    // Whoever docks, jumps or hides has let go.
    if (ship && ship->record["ready"].integer() == 1)
      fire(game, *player, trigger);
    else
      combat.held.erase(id);
  }
  std::vector<Combat::Bomb> due;
  std::erase_if(combat.bombs, [&](const Combat::Bomb& bomb) {
    if (bomb.at > now) return false;
    due.push_back(bomb);
    return true;
  });
  for (const Combat::Bomb& bomb : due) explode(game, bomb);
  for (const auto& sector : game.world.sectors())
    if (!sector->room.users.empty()) hunt(game, *sector, now);
}

/// A second of a booster that restores this part of the shield while it works.
void repair(Game& game, Player& player, Entity& ship, double part) {
  constexpr double kSeconds = 10;
  strike(game, *player.sector, ship, ship,
         {.power = -ship.record["maxshield"].real() * part / kSeconds, .action = kRepairs});
}

void second(Game& game, int64_t now) {
  Combat& combat = game.part<Combat>();
  std::erase_if(combat.returns, [&](const Combat::Return& one) {
    if (one.at > now) return false;
    game.world.again(*one.sector, one.like);
    return true;
  });
  std::erase_if(combat.lost, [&](const Combat::Lost& one) {
    if (one.at > now) return false;
    if (Player* player = game.players.byUid(one.uid);
        player && !player->docked() && !game.world.shipOf(*player))
      game.world.arrive(*player, game.world.home(*player));
    return true;
  });
  // Shields grow where nobody has been hit for a while.
  for (Player* player : game.players.present()) {
    Entity* const ship = game.world.shipOf(*player);
    if (!ship) continue;
    if (const double part = boost(game, ship->id, kRepairBooster); part > 0)
      repair(game, *player, *ship, part);
    if (now - combat.lastHit[ship->id] < kQuiet) continue;
    const int64_t most = ship->record["maxshield"].integer(), is = ship->record["shield"].integer();
    if (is >= most) continue;
    ship->record.set("shield", std::min(most, is + std::max<int64_t>(1, most / 100)));
    player->change();
    activeShip(*player).set("shield", ship->record["shield"]);
    player->sector->push({"onUpdateShipShield", Value::object({{"entityId", ship->record["id"]},
                                                               {"shield", ship->record["shield"]},
                                                               {"maxshield", most}})});
  }
}

/// The next ship has no boosters running.
void dock(Game& game, Player& player, Value& /*station*/) { game.part<Combat>().boosts.erase(player.uid); }

void leave(Game& game, Player& player) {
  Combat& combat = game.part<Combat>();
  combat.held.erase(player.uid);
  combat.readyAt.erase(player.uid);
  combat.lastHit.erase(player.uid);
  combat.boosts.erase(player.uid);
}

constexpr auto kSpace = Request::Where::space;
constexpr Request kRequests[] = {
    {.name = "changeAmmoType", .run = load, .values = 2, .where = kSpace},
    {.name = "doAction", .run = use, .values = 1, .where = kSpace},
    {.name = "doActionOnXY", .run = throwBomb, .values = 3, .where = kSpace},
    {.name = "setMissingAndStartAutofire", .run = fireAhead, .values = 3, .where = kSpace},
    {.name = "setTargetAndStartAutofire", .run = fireAt, .values = 2, .where = kSpace},
    {.name = "stopAutofiring", .run = stopFiring, .where = kSpace},
};

}  // namespace

std::optional<Load> loaded(Game& game, Player& player, const Entity& ship, int slot) {
  const Value& weapon = ship.record[slotKey(slot)];
  if (!weapon.isObject() || game.now() < game.part<Combat>().readyAt[ship.id][slot]) return std::nullopt;
  const Value own = activeShip(player);
  const int wanted = gradeOf(own, slot);
  Load best{.weapon = weapon,
            .slot = slot,
            .level = std::clamp(ship.record[slotKey(slot) + "_level"].number(), 0, 9)};
  int grade = -1;
  for (const auto& [id, ammo] : weapon["ammoTypes"].entries()) {
    const int is = ammo["grade"].number(), each = ammo["ammoPerShot"].number();
    if (is > wanted || is <= grade || (each > 0 && own["ammo"][id.view()].integer() < each)) continue;
    best.kind = id;
    best.ammo = ammo;
    grade = is;
  }
  return grade < 0 ? std::nullopt : std::optional(best);
}

Value spend(Game& game, Player& player, const Entity& ship, const Load& load) {
  const double reload = load.weapon["cooldown"].real(1000) * (1 - boost(game, ship.id, kReloadBooster));
  const int64_t readyAt = game.part<Combat>().readyAt[ship.id][load.slot] = game.now() + int64_t(reload);
  Value own = activeShip(player);
  int64_t left = own["ammo"][load.kind.view()].integer();
  if (const int64_t each = load.ammo["ammoPerShot"].integer(); each > 0) {
    player.change();
    own.entry("ammo").set(load.kind, left -= each);
  }
  Value about = Value::object({{"weapon_cool_again_at", readyAt},
                               {"slotId", load.slot},
                               {"weapon_type", load.weapon["weapon_type"]},
                               {"weapon_level", load.level},
                               {"ammo_grade", load.ammo["grade"]}});
  about.set(load.kind, left);
  return about;
}

bool mayHit(const Sector& sector, const Entity& by, const Entity& target, int action) {
  const Value &own = by.record["faction"], &other = target.record["faction"];
  if (action == kMines) return target.record["typ"].view().starts_with("asteroid_");
  if (action == kRepairs) return own == other;
  if (!target.pilot) return target.kind.isObject() && own != other;
  return own != other && sector.row["pvp_allowed"].flag() && target.record["ready"].integer() == 1;
}

void strike(Game& game, Sector& sector, Entity& by, Entity& target, Shot shot) {
  Combat& combat = game.part<Combat>();
  if (shot.power > 0) shot.power *= 1 - boost(game, target.id, kShieldBooster);
  const int64_t most = target.record["maxshield"].integer();
  const int64_t shield =
      std::clamp<int64_t>(target.record["shield"].integer() - std::llround(shot.power), 0, most);
  target.record.set("shield", shield);
  if (target.pilot) {
    target.pilot->change();
    activeShip(*target.pilot).set("shield", shield);
  }
  if (shot.power > 0) {
    combat.lastHit[target.id] = game.now();
    combat.damage[target.id][by.id] += shot.power;
    // Who is shot at shoots back.
    if (target.kind.isObject() && !target.prey) target.prey = by.id;
  }
  Value about = shot.about.isNone() ? Value::object() : shot.about;
  about.set("critical", int(shot.critical));
  const bool ends = shield == 0 && shot.action != kRepairs;
  if (ends) destroy(game, sector, target, by, about);
  sector.push({"onDoAction", Value::object({{"action_id", shot.action},
                                            {"targeter", by.id},
                                            {"target", target.id},
                                            {"sequence_no", ++combat.number},
                                            {"targeter_values", about},
                                            {"target_values",
                                             Value::object({{"effectId", shot.effect},
                                                            {"shield", shield},
                                                            {"direction", combat.chance.whole(1, 3)}})}})});
  if (ends) sector.remove(target.id, true);
}

const Feature combat{
    .name = "combat", .requests = kRequests, .dock = dock, .leave = leave, .tick = tick, .second = second};

}  // namespace quennary::server
