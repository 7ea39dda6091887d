#include "server/station/frame/repairs.h"

#include <algorithm>

#include "rules/speed_ups.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/notifications.h"
#include "server/station/frame/hangar_places.h"
#include "server/station/frame/processes.h"

// Ships in the hangar first get their shield recharged, then its lost capacity restored.
namespace quennary::server {
namespace {

/// For an empty shield, by the ship's size.
constexpr int64_t kRechargeMilliseconds[] = {60'000, 150'000, 300'000};
constexpr double kRestoreFactor = 3;  // times that, for the capacity that one defeat costs or more
constexpr double kLostByDefeat = 0.1;

void recharged(Game& game, Player& player, Value process);
void restored(Game& game, Player& player, Value process);
const ProcessKind kRecharge({.list = "recharge_processes", .ended = recharged});
const ProcessKind kRestore({.list = "restore_processes", .ended = restored});

/// Starts the step that the ship needs next, if it needs one and has none running.
void startNext(Game& game, Player& player, const Value& ship, int64_t from, bool tell) {
  const Value& id = ship["id"];
  if (!kRecharge.find(player, "ship_id", id).isNone() || !kRestore.find(player, "ship_id", id).isNone())
    return;
  const int size = game.rules["ships"][ship["blueprint"].integer()]["size"].number();
  const auto whole = double(kRechargeMilliseconds[std::clamp(size, 1, 3) - 1]);
  const double shield = ship["shield"].real(), capacity = ship["maxshield"].real(),
               full = ship["full_maxshield"].real();
  const Value fields = Value::object({{"ship_id", id}});
  if (shield < capacity) {
    const Value process =
        kRecharge.start(game, player, fields, int64_t(whole * (1 - shield / capacity)), from);
    if (tell) player.push({"onRechargeProcessStarted", Value::object({{"process", process}})});
  } else if (capacity < full) {
    const double part = std::min((1 - capacity / full) / kLostByDefeat, 1.0);
    const Value process = kRestore.start(game, player, fields, int64_t(whole * kRestoreFactor * part), from);
    if (tell) player.push({"onRestoreProcessStarted", Value::object({{"process", process}})});
  }
}

Value shieldOf(const Value& ship) {
  return Value::object({{"ship_id", ship["id"]},
                        {"shield", ship["shield"]},
                        {"maxshield", ship["maxshield"]},
                        {"new_shield_value", ship["shield"]},
                        {"new_max_shield_value", ship["maxshield"]}});
}

void recharged(Game& game, Player& player, Value process) {
  Value ship = shipById(player, process["ship_id"].integer());
  if (ship.isNone()) return;
  ship.set("shield", ship["maxshield"]);
  player.push({"onRechargeProcessEnd", withNotice(player, "recharge", shieldOf(ship))});
  startNext(game, player, ship, process["end_time"].integer(), true);
}

void restored(Game&, Player& player, Value process) {
  Value ship = shipById(player, process["ship_id"].integer());
  if (ship.isNone()) return;
  ship.set("maxshield", ship["full_maxshield"]);
  ship.set("shield", ship["full_maxshield"]);
  player.push({"onRestoreProcessEnd", withNotice(player, "repair", shieldOf(ship))});
}

/// How far a process has brought a value.
int reached(const Value& process, const Value& from, const Value& to, int64_t now) {
  const double end = process["end_time"].real();
  return repairedTo(from.number(), to.number(), end - process["start_time"].real(),
                    process["speedup_times"].number(), end - double(now));
}

void startRepairs(Game& game, Player& player, Value&) {
  for (const Value& ship : player["ships"].items()) startNext(game, player, ship, game.now(), false);
}

bool speedUp(Call& call, const ProcessKind& kind) {
  const Value faster = kind.speedUp(call.game, call.player, kind.find(call.player, "id", call.number(0)));
  if (faster.isNone()) return false;
  call.reply(faster);
  return true;
}

Value damageShip(CommandCall& call) {
  const Player& player = call.player(1);
  for (Value ship : player["ships"].items()) {
    if (!ship["active"].flag()) continue;
    ship.set("maxshield",
             ship["full_maxshield"].integer() * std::clamp(call.word(3).number(100), 1, 100) / 100);
    ship.set("shield", ship["maxshield"].integer() * std::clamp(call.word(2).number(), 0, 100) / 100);
  }
  return {};
}

constexpr Request kRepairRequests[] = {
    {.name = "speedUpRecharge",
     .run = [](Call& call) { return speedUp(call, kRecharge); },
     .answer = "onTurboRechargeProcess",
     .values = 1,
     .where = Request::Where::station},
    {.name = "speedUpRestore",
     .run = [](Call& call) { return speedUp(call, kRestore); },
     .answer = "onTurboRestoreProcess",
     .values = 1,
     .where = Request::Where::station},
};

constexpr Command kRepairCommands[] = {
    {.name = "wear",
     .run = damageShip,
     .usage = "PLAYER SHIELD [INTEGRITY]",
     .about = "sets both in percent in the record of the active ship, as its next docking finds them"},
};

}  // namespace

void interruptRepairs(Game& game, Player& player, Value ship) {
  ProcessKind::endDue(game, player);
  if (const Value process = kRecharge.find(player, "ship_id", ship["id"]); !process.isNone()) {
    ship.set("shield", reached(process, ship["shield"], ship["maxshield"], game.now()));
    kRecharge.cancel(player, process);
  }
  if (const Value process = kRestore.find(player, "ship_id", ship["id"]); !process.isNone()) {
    ship.set("maxshield", reached(process, ship["maxshield"], ship["full_maxshield"], game.now()));
    ship.set("shield", ship["maxshield"]);
    kRestore.cancel(player, process);
  }
}

const Feature repairs{
    .name = "repairs", .requests = kRepairRequests, .dock = startRepairs, .commands = kRepairCommands};

}  // namespace quennary::server
