#include <fmt/format.h>

#include <algorithm>
#include <boost/asio/steady_timer.hpp>

#include "base/failure.h"
#include "rules/effect_samples.h"
#include "server/game/counting.h"
#include "server/game/events.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/ships.h"
#include "server/space/combat/fight_state.h"

// The requests of a fight, and what happens in it with the time.
namespace quennary::server {
namespace {

constexpr double kOverkill = 100;  // times its shield: no booster or generator saves a ship from that
constexpr int64_t kQuiet = 8'000;  // milliseconds without a hit until shields grow again

/// Everybody sees whom a pilot aims at.
void setTrigger(Game& game, Sector& sector, const Entity& ship, Fighter::Trigger trigger) {
  const auto aimedAt = [](const Fighter::Trigger& one) { return one.misses ? -1 : one.target; };
  const int before = aimedAt(std::exchange(fighterOf(game, ship).trigger, trigger)), now = aimedAt(trigger);
  if (now != before)
    sector.push({now > 0 ? ServerMessage("onSetTarget") : "onUnsetTarget",
                 Value::object({{"2", ship.id}, {"3", now > 0 ? now : before}})});
}

struct NextShots {
  std::unordered_map<int, boost::asio::steady_timer> timers;  // by the pilot's uid
};

/// Fires the weapon that a pilot holds, if it is ready. For somebody who watches, the next shot then comes at
/// the very moment when it is due: on ticks alone a gun that needs 700 ms would stumble between 600 and 800.
void fireHeld(Game& game, Player& player) {
  Entity* const ship = game.world.shipOf(player);
  const int slot = ship ? fighterOf(game, *ship).trigger.slot : WeaponSlot::NONE;
  if (slot == WeaponSlot::NONE) return;
  if (!ship->isReady())
    return setTrigger(game, *player.sector, *ship, {});  // whoever gets ready for a jump has let go
  fire(game, player, *ship);
  const int64_t wait = game.part<Combat>().fighters[player.uid].readyAt[slot] - game.now();
  if (wait <= 0 || !player.disconnect) return;
  auto& timer = game.part<NextShots>().timers.try_emplace(player.uid, game.io).first->second;
  timer.expires_after(std::chrono::milliseconds(wait + 1));
  timer.async_wait([&game, uid = player.uid](boost::system::error_code cancelled) {
    if (Player* const pilot = cancelled ? nullptr : game.players.byUid(uid))
      guarded("combat", [&] { fireHeld(game, *pilot); });
  });
}

bool hold(Call& call, int64_t target, int64_t slot, bool misses = false, int64_t degrees = 0) {
  Entity* const ship = call.game.world.shipOf(call.player);
  if (!ship || slot < WeaponSlot::WEAPON_ENERGY || slot > WeaponSlot::DEVICE_MINING) return false;
  if (ship->ready() > ReadyState::READY_STATE_NORMAL) return false;
  const int id = int(std::clamp<int64_t>(target, -1, INT32_MAX));
  setTrigger(call.game, *call.player.sector, *ship, {int(slot), id, int(degrees % 360), misses});
  call.game.world.setReady(call.player, ReadyState::READY_STATE_NORMAL);
  fireHeld(call.game, call.player);
  return true;
}

bool fireAt(Call& call) { return hold(call, call.number(0), call.number(1)); }
bool firePast(Call& call) { return hold(call, call.number(0), call.number(2), true, call.number(1)); }

bool fireOn(Call& call) {
  const Entity* const ship = call.game.world.shipOf(call.player);
  if (!ship) return false;
  const Fighter::Trigger trigger = fighterOf(call.game, *ship).trigger;
  return trigger.target > 0 && hold(call, trigger.target, call.number(0), trigger.misses);
}

bool stopFiring(Call& call) {
  if (const Entity* const ship = call.game.world.shipOf(call.player))
    setTrigger(call.game, *call.player.sector, *ship, {});
  return true;
}

bool use(Call& call) {
  Entity* const ship = call.game.world.shipOf(call.player);
  const int64_t slot = call.number(0);
  if (!ship || slot < 1 || slot > WeaponSlot::kLast) return false;
  if (slot == WeaponSlot::DEVICE_REPAIRKIT) return useRepairKit(call.game, call.player, *ship);
  if (slot == WeaponSlot::DEVICE_EMP) return useEmpDevice(call.game, call.player, *ship);
  return startBooster(call.game, call.player, *ship, int(slot));
}

/// A client has seen that a gun is empty. What the gun fires next is known here already, and what its pilot
/// has chosen stays, for when there is ammunition again.
bool hearOfEmptyGun(Call& /*call*/) { return true; }

void tick(Game& game, int64_t now) {
  Combat& combat = game.part<Combat>();
  expireModifiers(game, now);
  for (Player* const player : game.players.present()) fireHeld(game, *player);
  std::vector<Combat::Bomb> due;
  std::erase_if(combat.bombs, [&](const Combat::Bomb& bomb) {
    if (bomb.at <= now) due.push_back(bomb);
    return bomb.at <= now;
  });
  for (const Combat::Bomb& bomb : due) explode(game, bomb);
  for (const auto& sector : game.world.sectors())
    if (!sector->room.users.empty()) hunt(game, *sector, now);
}

void setShield(Player& player, Entity& ship, int64_t shield) {
  ship.record.set("shield", shield);
  activeShip(player).set("shield", shield);
  player.sector->push({"onUpdateShipShield", Value::object({{"entityId", ship.record["id"]},
                                                            {"shield", shield},
                                                            {"maxshield", ship.record["maxshield"]}})});
}

void second(Game& game, int64_t now) {
  Combat& combat = game.part<Combat>();
  std::erase_if(combat.returns, [&](const Combat::Return& one) {
    if (one.at <= now) game.world.again(*one.sector, one.like);
    return one.at <= now;
  });
  for (Player* const player : game.players.present()) {
    Entity* const ship = game.world.shipOf(*player);
    if (!ship) continue;
    continueRepairs(game, *player->sector, *ship);
    const int64_t most = ship->record["maxshield"].integer(), shield = ship->record["shield"].integer();
    Fighter& fighter = fighterOf(game, *ship);
    if (shield >= most) fighter.damage.clear();  // an old fight earns nothing in the next one
    if (shield < most && combat.lucky && now - fighter.lastHit >= kQuiet)
      setShield(*player, *ship, std::min(most, shield + std::max<int64_t>(1, most / 100)));
  }
}

void onSectorEntered(Game& game, const SectorEntered& event) {
  Entity* const ship = game.world.shipOf(event.player);
  if (!ship) return;
  Fighter& fighter = fighterOf(game, *ship);
  fighter.trigger = {};
  if (!fighter.life) fighter.life = Fighter::Life::of(event.player);
  if (auto cooling = game.part<Combat>().cooling.extract(event.player.id))
    fighter.readyAt = std::move(cooling.mapped());
  resumeModifiers(game, event.sector, *ship);
}

void onDeed(Game& game, const DeedDone& event) {
  const Entity* const ship = game.world.shipOf(event.player);
  if (!ship || event.deed != Deed::earnCredits) return;
  if (auto& life = fighterOf(game, *ship).life) life->credits += event.amount;
}

/// The next ship has no boosters running and cool weapons.
void forget(Game& game, Player& player) {
  game.part<Combat>().fighters.erase(player.uid);
  game.part<NextShots>().timers.erase(player.uid);
}
void dock(Game& game, Player& player, Value& /*station*/) { forget(game, player); }

/// A new login doesn't cool the weapons.
void leave(Game& game, Player& player) {
  Combat& combat = game.part<Combat>();
  if (const auto fighter = combat.fighters.find(player.uid); fighter != combat.fighters.end()) {
    auto& readyAt = fighter->second.readyAt;
    std::erase_if(readyAt, [&](const auto& one) { return one.second <= game.now(); });
    if (!readyAt.empty()) combat.cooling[player.id] = std::move(readyAt);
  }
  forget(game, player);
}

Value luckCommand(CommandCall& call) {
  call.game.part<Combat>().lucky = call.word(1).view() != "off";
  return {};
}

Value shieldCommand(CommandCall& call) {
  Entity& ship = call.ship(1);
  setShield(*ship.pilot, ship,
            std::clamp<int64_t>(call.word(2).integer(), 1, ship.record["maxshield"].integer()));
  return {};
}

Value destroyCommand(CommandCall& call) {
  Entity& ship = call.ship(1);
  strike(call.game, *ship.pilot->sector, ship, ship, {.power = ship.record["maxshield"].real() * kOverkill});
  return {};
}

Value placeCommand(CommandCall& call) {
  Entity& ship = call.ship(1);
  ship.pilot->sector->teleport(ship, call.word(2).real(), call.word(3).real(), call.game.now());
  return {};
}

/// Plays an effect between a pilot and the nearest ship or rock, for all in the sector.
Value effectCommand(CommandCall& call) {
  const Entity& ship = call.ship(1);
  Sector& sector = *ship.pilot->sector;
  const auto has = [&](std::string_view word) {
    return std::ranges::any_of(call.words, [word](const Value& one) { return one.view() == word; });
  };
  const Entity *by = &ship, *target = &ship;
  for (const auto& one : sector.entities()) {
    const bool nearer = target == &ship || distanceBetween(*one, ship) < distanceBetween(*target, ship);
    if (!has("self") && one.get() != &ship && one->record["shield"].integer() > 0 && nearer)
      target = one.get();
  }
  if (has("incoming")) std::swap(by, target);
  Value action =
      sampleAction(call.word(2), {by->id, target->id, by->x, by->y, target->x, target->y, call.game.now()});
  sendAction(call.game, sector, has("projectile") ? ActionId::projectile : 1, *by, *target,
             action["targeter_values"], action["target_values"]);
  return {};
}

constexpr auto kSpace = Request::Where::space;
constexpr Request kRequests[] = {
    {.name = "changeAmmoType", .run = hearOfEmptyGun, .values = 2, .where = kSpace},
    {.name = "doAction", .run = use, .values = 1, .where = kSpace},
    {.name = "doActionOnXY", .run = throwBomb, .values = 3, .where = kSpace},
    {.name = "resetShipAfterDeath", .run = resetShip, .answer = "onResetShipAfterDeath", .where = kSpace},
    {.name = "setMissingAndStartAutofire", .run = firePast, .values = 3, .where = kSpace},
    {.name = "setTargetAndStartAutofire", .run = fireAt, .values = 2, .where = kSpace},
    {.name = "startAutofiring", .run = fireOn, .values = 1, .where = kSpace},
    {.name = "stopAutofiring", .run = stopFiring, .where = kSpace},
};
constexpr Listener kListeners[] = {listen<loadGuns>(), listen<onSectorEntered>(), listen<onDeed>()};
constexpr Command kCommands[] = {
    {"effect", effectCommand, "PLAYER ID [self|incoming] [projectile]",
     "plays an effect id between the ship and its nearest neighbour, without damage"},
    {"destroy", destroyCommand, "PLAYER", "destroys the ship in space"},
    {"luck", luckCommand, "on|off",
     "off: exact damage, no chance of a miss or a critical hit, no growing shields"},
    {"place", placeCommand, "PLAYER X Y", "teleports the ship within its sector"},
    {"shield", shieldCommand, "PLAYER POINTS", "sets the shield of a ship in space"},
};

}  // namespace

const Feature combat{.name = "combat",
                     .requests = kRequests,
                     .dock = dock,
                     .leave = leave,
                     .tick = tick,
                     .second = second,
                     .listeners = kListeners,
                     .commands = kCommands};

}  // namespace quennary::server
