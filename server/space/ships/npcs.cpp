#include <algorithm>
#include <stdexcept>

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/space/ships/tactics.h"

// Ships without a pilot: their attacks, and the rules for dummies and mission ships.
namespace quennary::server {
namespace {

constexpr int kNeutralFaction = 4;

/// Mission ships are neutral, and nobody can hurt them.
void spareMissionShips(Game& /*game*/, const MayHit& event) {
  if (event.target.kind["faction"].number() == kNeutralFaction && !isDummy(event.target))
    event.allowed = false;
}

void limitDummyDamage(Game& /*game*/, const Striking& event) {
  if (isDummy(event.target)) event.shot.power = std::min<double>(event.shot.power, kDummyDamage);
}

Value spawnCommand(CommandCall& call) {
  const Entity& ship = call.ship(1);
  const Value& row = call.game.rules["npcs"][call.word(2).text()];
  if (row.isNone()) throw std::runtime_error("npcs.json has no key " + call.word(2).text());
  const auto within = [](double place) { return std::clamp(place, 1.0, Sector::kSize - 1); };
  Entity& npc = call.game.world.send(*ship.pilot->sector, row, within(ship.x + call.word(3).real(300)),
                                     within(ship.y + call.word(4).real()));
  npc.held = call.word(5).view() == "still";
  return npc.id;
}

Value clearCommand(CommandCall& call) {
  Sector& sector = *call.ship(1).pilot->sector;
  const auto isNpc = [](const Entity& one) { return one.kind.isObject(); };
  stopReturns(call.game, sector, isNpc);
  vanishAll(call.game, sector, isNpc);
  return {};
}

Value placeAtCommand(CommandCall& call) {
  Entity& ship = call.ship(1);
  Sector& sector = *ship.pilot->sector;
  for (const auto& one : sector.entities()) {
    if (!one->record["typ"].view().starts_with(call.word(2).text())) continue;
    sector.teleport(ship, one->x + call.word(3).real(), one->y + call.word(4).real(), call.game.now());
    return one->id;
  }
  throw std::runtime_error("the sector has no " + call.word(2).text());
}

constexpr auto kInSpace = Request::Where::space;
constexpr Request kNpcRequests[] = {
    {.name = "explodeKamikaze", .run = reportKamikaze, .values = 1, .where = kInSpace},
    {.name = "inflictFlamethrowerDamage", .run = reportFlame, .values = 1, .where = kInSpace},
    {.name = "inflictProjectileDamage", .run = reportProjectile, .values = 2, .where = kInSpace},
};
constexpr Listener kNpcListeners[] = {listen<attackByTactic>(), listen<spareMissionShips>(),
                                      listen<limitDummyDamage>()};
constexpr Command kNpcCommands[] = {
    {"clear-npcs", clearCommand, "PLAYER", "removes all NPCs from the player's sector for good"},
    {"npc", spawnCommand, "PLAYER KEY [DX DY] [still]", "spawns a row of npcs.json beside the player's ship"},
    {"place-at", placeAtCommand, "PLAYER TYP [DX DY]",
     "teleports the ship to the sector's first entity of a kind"},
};

}  // namespace

const Feature npcs{.name = "npcs",
                   .requests = kNpcRequests,
                   .tick = continueAttacks,
                   .second = continueInfections,
                   .listeners = kNpcListeners,
                   .commands = kNpcCommands};

}  // namespace quennary::server
