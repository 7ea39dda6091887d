#include "server/space/cargo/cans.h"

#include <algorithm>
#include <vector>

#include "server/game/events.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/ships.h"

// Cargo that has left a ship drifts in the sector for a while.
namespace quennary::server {
namespace {

constexpr int64_t kCanLifetime = 30'000;
constexpr int kMostCansEach = 20;

struct CargoCans {
  struct Can {
    const Sector* sector;
    Value record;
    int64_t until;
  };
  std::vector<Can> adrift;
  int lastId = 0;
};

void removeOldCans(Game& game, int64_t now) {
  std::erase_if(game.part<CargoCans>().adrift, [now](const CargoCans::Can& can) {
    if (can.until <= now) can.sector->push({"onRemoveCargoCan", Value::object({{"2", can.record["id"]}})});
    return can.until <= now;
  });
}

void tellOfCans(Game& game, const SectorEntered& event) {
  for (const CargoCans::Can& can : game.part<CargoCans>().adrift)
    if (can.sector == &event.sector) event.player.push({"onPutCargoCan", can.record});
}

constexpr Listener kCanListeners[] = {listen<tellOfCans>()};

}  // namespace

void putCargoCan(Game& game, Player& player, const Value& goods, int owner) {
  const Entity* const ship = game.world.shipOf(player);
  CargoCans& cans = game.part<CargoCans>();
  const auto isOwn = [&](const CargoCans::Can& can) {
    return can.record["cargo"]["origin"] == Value(player.uid);
  };
  if (!ship || goods.empty() || std::ranges::count_if(cans.adrift, isOwn) >= kMostCansEach) return;
  Value contents = describedGoods(game.rules, goods);
  contents.set("origin", player.uid);
  contents.set("owner", owner);
  const Value record =
      Value::object({{"id", ++cans.lastId}, {"x", int(ship->x)}, {"y", int(ship->y)}, {"cargo", contents}});
  cans.adrift.push_back({player.sector, record, game.now() + kCanLifetime});
  player.sector->push({"onPutCargoCan", record});
}

const Feature cargoCans{
    .name = "cargo cans", .requests = {}, .second = removeOldCans, .listeners = kCanListeners};

}  // namespace quennary::server
