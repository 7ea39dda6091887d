#include "server/game/events.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/ships.h"
#include "server/space/cargo/cargo.h"
#include "server/station/frame/repairs.h"

namespace quennary::server {
namespace {

/// What the station of every player offers, put together once.
struct Offers {
  Value station;

  const Value& of(const Rules& rules) {
    if (!station.isNone()) return station;
    Value weapons = Value::object(), boxes = Value::list(), bounds = Value::object(), bots = Value::object();
    for (const char* table : {"weapons", "devices"})
      for (const Value& row : rules[table].rows().items()) weapons.add(row["id"].text(), row);
    for (const Value& row : rules["lockboxes"].rows().items()) {
      Value box = row.clone();
      box.erase("chances");
      boxes.push(box);
    }
    for (const Value& row : rules["stat_bounds"].rows().items()) bounds.add(row["name"].text(), row["value"]);
    for (const Value& row : rules["miningbots"].rows().items()) bots.add(row["id"].text(), row);
    station = Value::object({{"ship_blueprints", rules["ships"].rows()},
                             {"weapons", weapons},
                             {"pricelist", rules["shop"].rows()},
                             {"upgrade_blueprints", rules["upgrades"].rows()},
                             {"production_blueprints", rules["production"].rows()},
                             {"refining_blueprints", rules["refining"].rows()},
                             {"lockbox_blueprints", boxes},
                             {"miningbot_blueprints", bots},
                             {"min_max_values", bounds}});
    return station;
  }
};

/// Clients keep what the first visit of a login has told them.
struct Visitors {
  std::unordered_map<int64_t, int> lastTold;  // by player, the number of that login
};

bool enterStation(Call& call) {
  Player& player = call.player;
  // The record names the sector also while the pilot has no ship; after the loss of one, that is home.
  if (!player.docked() && player["room"] != call.game.world.home(player).row["name"]) return false;
  if (!call.game.limits.admit(limits::kLargeAnswers, player.id, call.game.now())) return false;
  Value station = Value::object({{"successful", 1}});
  station.set("cargo", unloadAllCargo(call.game, player));
  call.game.world.depart(player);
  player.set("docked", 1);
  player.set("room", call.game.world.home(player).row["name"]);

  int& told = call.game.part<Visitors>().lastTold[player.id];
  if (std::exchange(told, player.uid) != player.uid)
    for (const auto& [key, value] : call.game.part<Offers>().of(call.game.rules).entries())
      station.set(key, value);
  for (const Feature* feature : features())
    if (feature->dock) feature->dock(call.game, player, station);
  player.push({call.answer, station});
  call.game.announce(Docked{player});
  return true;
}

bool leaveStation(Call& call) {
  interruptRepairs(call.game, call.player, activeShip(call.player));
  // The client now asks for the room of this sector and finds its ship there.
  call.player.set("docked", 0);
  call.reply(Value::object({{"sector", call.player["room"]}}));
  return true;
}

constexpr Request kRequests[] = {
    {.name = "enterStation", .run = enterStation, .answer = "onEnterStation"},
    {.name = "leaveStation",
     .run = leaveStation,
     .answer = "onLeaveStation",
     .where = Request::Where::station},
};

}  // namespace

const Feature station{.name = "station", .requests = kRequests};

}  // namespace quennary::server
