#include "server/space/cargo/cargo.h"

#include <algorithm>

#include "rules/items.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/ships.h"
#include "server/players/wallet.h"
#include "server/space/cargo/cans.h"
#include "server/space/travel/travel.h"
#include "server/station/frame/hangar_places.h"

namespace quennary::server {
namespace {

int64_t carried(const Player& player, int64_t item) {
  return activeShip(player)["cargo"][std::to_string(item)].integer();
}

void setCarried(Player& player, int64_t item, int64_t amount) {
  Value ship = activeShip(player);
  if (amount > 0)
    ship.entry("cargo").set(std::to_string(item), amount);
  else
    ship.entry("cargo").erase(std::to_string(item));
}

void tell(Game& game, const Player& player) {
  player.push({"onUpdateShipCargo",
               Value::object({{"cargo", describedGoods(game.rules, activeShip(player)["cargo"])}})});
}

bool unload(Call& call) {
  const int64_t item = call.number(0), amount = call.number(1);
  if (amount <= 0) return false;
  // Cargo can be unloaded while docked and anywhere in the home sector.
  if (!call.player.docked() && call.player.sector != &call.game.world.home(call.player)) return false;
  const int64_t unloaded = unloadCargo(call.game, call.player, item, amount);
  if (unloaded == 0) return false;
  // Clients empty the hold on the answer, so what is left follows it.
  call.reply(Value::object({{"item_type_id", item}, {"amount", unloaded}}));
  tell(call.game, call.player);
  return true;
}

/// Values are numbers here, not text: {id, cargo: {item: amount}}.
bool drop(Call& call) {
  const Entity* const ship = call.game.world.shipOf(call.player);
  if (!ship) return false;
  // An enemy's hit holds up the jump for which cargo is dropped, and the client may not have seen it yet.
  bool mayJump = !isHitLocked(call.game, *ship);
  call.game.announce(MayLeave{*ship, nullptr, mayJump});
  if (!mayJump) return false;
  Value dumped = Value::object();
  for (const auto& [item, amount] : call.values["cargo"].entries()) {
    const int64_t id = Value(item).integer(), aboard = carried(call.player, id);
    const int64_t gone = std::min(amount.integer(), aboard);
    if (gone <= 0) continue;
    setCarried(call.player, id, aboard - gone);
    dumped.set(std::to_string(id), gone);
  }
  putCargoCan(call.game, call.player, dumped, call.player.uid);
  tell(call.game, call.player);
  return true;
}

constexpr Request kRequests[] = {
    {.name = "destroyShipCargo", .run = drop, .where = Request::Where::space, .unsignedValues = true},
    {.name = "unloadCargoToStation", .run = unload, .answer = "onUnloadCargo", .values = 2},
};

}  // namespace

int64_t carriedAll(const Player& player) {
  int64_t sum = 0;
  activeShip(player)["cargo"].each([&](const Value& amount) { sum += amount.integer(); });
  return sum;
}

int64_t storageSize(const Game& game, const Player& player, int64_t item) {
  const Value& type = game.rules["items"][item];
  if (type["mainCategory"].view() != "material") return INT32_MAX;
  const bool raw = type["sub1Category"].view() == "raw";
  return capacityOf(game.rules, player, raw ? item::kRawStorage : item::kRefinedStorage);
}

int64_t storageRoom(const Game& game, const Player& player, int64_t item) {
  const Value& type = game.rules["items"][item];
  int64_t room = storageSize(game, player, item);
  if (type["mainCategory"].view() != "material") return room;
  const std::string_view kind = type["sub1Category"].view();
  for (const auto& [id, amount] : player["station_inventory"].entries()) {
    const Value& stored = game.rules["items"][id.view()];
    if (stored["mainCategory"].view() == "material" && stored["sub1Category"].view() == kind)
      room -= amount.integer();
  }
  if (kind == "raw")
    for (const Value& transfer : player["transfer_processes"].items())
      room -= transfer["result_amount"].integer();
  return std::max<int64_t>(room, 0);
}

int64_t unloadCargo(Game& game, Player& player, int64_t item, int64_t amount) {
  const int64_t moved = std::min({amount, carried(player, item), storageRoom(game, player, item)});
  if (moved <= 0) return 0;
  setCarried(player, item, carried(player, item) - moved);
  giveItems(player, item, moved);
  return moved;
}

Value unloadAllCargo(Game& game, Player& player) {
  Value came = Value::object();
  const Value aboard = activeShip(player)["cargo"].clone();
  for (const auto& [item, amount] : aboard.entries()) {
    const int64_t moved = unloadCargo(game, player, Value(item).integer(), amount.integer());
    if (moved > 0) came.set(item, moved);
  }
  return describedGoods(game.rules, came);
}

int64_t loadCargo(Game& game, Player& player, int64_t item, int64_t amount) {
  const int64_t room = cargoSpace(player, blueprintOf(game, player)) - carriedAll(player);
  const int64_t loaded = std::min(amount, std::max<int64_t>(room, 0));
  if (loaded == 0) return 0;
  setCarried(player, item, carried(player, item) + loaded);
  tell(game, player);
  return loaded;
}

void loseCargo(Game& game, Player& player) {
  if (carriedAll(player) == 0) return;
  activeShip(player).set("cargo", Value::object());
  tell(game, player);
}

const Feature cargo{.name = "cargo", .requests = kRequests};

}  // namespace quennary::server
