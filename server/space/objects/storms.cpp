#include "server/space/objects/storms.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

#include "server/game/game.h"
#include "server/space/combat/combat.h"

namespace quennary::server {
namespace {

constexpr int64_t kCalm = 1'200'000, kStormLasts = 600'000, kEyeGrows = 60'000;  // milliseconds
constexpr int64_t kBetweenEyeHits = 800;  // clients report once a second, not quite evenly
constexpr double kEyeReach = 120 + 200;   // the server sees a ship a little ahead of its client
constexpr double kEyeDamage = 0.03;       // of the full shield

struct Storm {
  Sector* sector = nullptr;  // none while it is calm
  int64_t changesAt = 0;
  size_t turn = 0;
  int lastEye = 0;
  Value eye;
  std::vector<int> rocks;
  std::map<int, int64_t> hitAt;  // by ship
};

const Value& stormMaterialOf(const Game& game, const Sector& sector) {
  return game.rules["items"][sector.row["asteroids"]["asteroid_storm_material"].integer()];
}

void openEye(Game& game, Storm& storm, double x, double y) {
  storm.eye = Value::object({{"id", ++storm.lastEye},
                             {"x", x},
                             {"y", y},
                             {"item_type_id", stormMaterialOf(game, *storm.sector)["id"]},
                             {"spawn_time", game.now() + kEyeGrows}});
  storm.sector->push({"onNewStormEye", Value::object({{"storm_eye", storm.eye}})});
}

void openEyeAnywhere(Game& game, Storm& storm) {
  const auto somewhere = [&] { return chanceOf(game).real(600, Sector::kSize - 600); };
  openEye(game, storm, somewhere(), somewhere());
}

void closeEye(Storm& storm) {
  if (storm.eye.isNone()) return;
  storm.sector->push({"onStormEyeVanished", Value::object({{"storm_eye", std::exchange(storm.eye, {})}})});
}

void leaveRock(Game& game, Storm& storm) {
  const Value material = stormMaterialOf(game, *storm.sector)["name"];
  const double x = storm.eye["x"].real(), y = storm.eye["y"].real();
  storm.rocks.push_back(game.world.addRock(*storm.sector, material.text(), x, y).id);
}

void beginStorm(Game& game, Storm& storm, Sector& sector) {
  storm.sector = &sector;
  storm.changesAt = game.now() + kStormLasts;
  const Value& material = stormMaterialOf(game, sector);
  Value(sector.row).set("storm", Value::object({{"1", Value::object({{"item_type_id", material["id"]}})}}));
  game.players.push(
      {"onNewStorm", Value::object({{"sector", sector.row["id"]}, {"storm_material", material["name"]}})});
}

void endStorm(Game& game, Storm& storm) {
  storm.changesAt = game.now() + kCalm;
  if (!storm.sector) return;
  closeEye(storm);
  Sector& sector = *std::exchange(storm.sector, nullptr);
  for (const int id : std::exchange(storm.rocks, {}))
    if (Entity* const rock = sector.find(id)) vanish(game, sector, *rock);
  storm.hitAt.clear();
  Value(sector.row).set("storm", false);
  game.players.push({"onStormVanished", Value::object({{"sector", sector.row["id"]}})});
}

}  // namespace

const Entity* findStormRock(Game& game, const Sector& sector) {
  const Storm& storm = game.part<Storm>();
  if (storm.sector != &sector) return nullptr;
  for (const int id : storm.rocks)
    if (const Entity* const rock = storm.sector->find(id); rock && rock->record["shield"].integer() > 0)
      return rock;
  return nullptr;
}

void moveStorms(Game& game, int64_t now) {
  Storm& storm = game.part<Storm>();
  if (storm.changesAt == 0 || (storm.sector && now >= storm.changesAt)) return endStorm(game, storm);
  if (storm.sector && now >= storm.eye["spawn_time"].integer()) {
    leaveRock(game, storm);
    closeEye(storm);
    return openEyeAnywhere(game, storm);
  }
  if (storm.sector || now < storm.changesAt) return;
  std::vector<Sector*> exposed;
  for (const auto& sector : game.world.sectors())
    if (sector->row["asteroids"].has("asteroid_storm_material")) exposed.push_back(sector.get());
  if (exposed.empty()) return;
  beginStorm(game, storm, *exposed[storm.turn++ % exposed.size()]);
  openEyeAnywhere(game, storm);
}

void showStormEye(Game& game, const SectorEntered& event) {
  const Storm& storm = game.part<Storm>();
  if (storm.sector == &event.sector)
    event.player.push({"onNewStormEye", Value::object({{"storm_eye", storm.eye}})});
}

bool reportStormEye(Call& call) {
  Storm& storm = call.game.part<Storm>();
  Entity* const ship = call.game.world.shipOf(call.player);
  if (!ship || storm.sector != call.player.sector || storm.eye["id"].integer() != call.number(0))
    return false;
  if (std::hypot(ship->x - storm.eye["x"].real(), ship->y - storm.eye["y"].real()) > kEyeReach) return false;
  if (!ship->isReady()) return false;
  if (call.game.now() - storm.hitAt[ship->id] < kBetweenEyeHits) return false;
  storm.hitAt[ship->id] = call.game.now();
  strike(call.game, *storm.sector, *ship, *ship, {.power = ship->record["maxshield"].real() * kEyeDamage});
  return true;
}

Value stormCommand(CommandCall& call) {
  Sector* const sector = call.player(1).sector;
  if (!sector || !sector->row["asteroids"].has("asteroid_storm_material"))
    throw std::runtime_error("that player is in no sector that storms visit");
  Storm& storm = call.game.part<Storm>();
  endStorm(call.game, storm);
  beginStorm(call.game, storm, *sector);
  openEye(call.game, storm, call.word(2).real(), call.word(3).real());
  return {};
}

}  // namespace quennary::server
