#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include <unordered_map>

#include "server/players/wallet.h"
#include "server/space/outposts/outpost_state.h"

// The pirates, or ships of a royal fleet, that attack a construction site. The record keeps the number of the
// wave, so after a restart of the server that wave begins again.
namespace quennary::server {
namespace {

constexpr int64_t kWaveBreath = 4000;     // milliseconds before a wave, in which the news are read
constexpr int kUndefended = 180;          // seconds until a site without defenders is lost
constexpr int64_t kPatrolsAway = 20'000;  // after the last wave
constexpr double kWaveDistance = 900, kWaveScatter = 150;

struct Siege {
  int64_t endsAt = 0;  ///< of the wave; before it has come, when it will
  bool arrived = false;
};

struct Sieges {
  std::unordered_map<const Sector*, Siege> bySector;
  std::set<int64_t> victors;  // by the player's id
};

const Value& waveRow(const Game& game, const Sector& sector, int wave) {
  for (const Value& row : game.rules["spawns"].rows().items())
    if (row["sector"] == sector.row["name"] && row["wave"].number() == wave) return row;
  return Value::none;
}

std::vector<int> waveShips(const Sector& sector) {
  std::vector<int> ids;
  for (const auto& one : sector.entities())
    if (isInWave(*one)) ids.push_back(one->id);
  return ids;
}

Push waveNews(const Sector& sector, const Siege& siege) {
  return {"onWaveBegins",
          Value::object({{"wave_id", outpostOf(sector)["wave"]}, {"wave_end", siege.endsAt}})};
}

/// The waves are the whole fight: patrols, which come back without end, would wear a lone defender down.
void withdrawPatrols(Game& game, Sector& sector) {
  vanishAll(game, sector, [](const Entity& one) { return one.comesBack > 0 && one.kind.has("attack"); });
  postponeReturns(game, sector, game.now() + kPatrolsAway);
}

void sendWave(Game& game, Sector& sector, const Entity& site, Siege& siege) {
  const Value& row = waveRow(game, sector, outpostOf(sector)["wave"].number());
  siege = {game.now() + row["seconds"].integer() * 1000, true};
  Random& chance = chanceOf(game);
  const double side = chance.real(0, 2 * std::numbers::pi);
  for (const Value& group : row["groups"].items())
    for (int64_t i = 0; i < group["count"].integer(); ++i) {
      Entity& ship =
          game.world.send(sector, game.rules["npcs"][group["npc"].view()],
                          site.x + std::cos(side) * kWaveDistance + chance.real(-kWaveScatter, kWaveScatter),
                          site.y + std::sin(side) * kWaveDistance + chance.real(-kWaveScatter, kWaveScatter),
                          Value::object({{"in_wave", siege.endsAt}}));
      ship.homeX = site.x;
      ship.homeY = site.y;
      ship.prey = site.id;
    }
  sector.push(waveNews(sector, siege));
}

/// Whoever is there at the end gets domination points.
void promisePoints(Player& defender) { defender.push({"onPlayerAddedToGenerator"}); }

void winDefence(Game& game, Sector& sector) {
  endWaves(game, sector);
  finishConstruction(game, sector);
  // The side of a beaten fleet hears of it too.
  const bool fleet = sector.row["original_royal_faction"].integer() > 0;
  if (fleet) sector.push({"onAllWavesCleared"});
  for (Player* const defender : defendersOf(sector)) {
    if (!fleet) defender->push({"onAllWavesCleared"});
    game.part<Sieges>().victors.insert(defender->id);
    giveDomination(game, *defender, outpost_rules::kDefencePoints, DpSource::sector);
    count(game, *defender, Deed::defend);
  }
}

}  // namespace

// "in_wave" is when the wave's time is up; clients only look whether there is one.
bool isInWave(const Entity& ship) { return ship.record["in_wave"].flag(); }
bool isInRunningWave(const Game& game, const Entity& ship) {
  return game.now() < ship.record["in_wave"].integer();
}

int64_t lengthOfWaves(const Game& game, const Sector& sector) {
  int64_t length = 0;
  for (int wave = 1; wave <= outpost_rules::kLastWave; ++wave)
    length += waveRow(game, sector, wave)["seconds"].integer() * 1000;
  return length;
}

void continueWaves(Game& game, Sector& sector, int64_t now) {
  Value outpost = outpostOf(sector);
  const std::vector<Player*> defenders = defendersOf(sector);
  // Only seconds in which the world runs count: this machine may sleep in a siege, or be off.
  const int undefended = defenders.empty() ? outpost["undefended"].number() + 1 : 0;
  outpost.set("undefended", undefended);
  if (undefended > kUndefended) restoreOutpost(game, sector);
  if (undefended > 0) return;
  withdrawPatrols(game, sector);
  const Entity& site = *outpostEntity(sector);
  const auto [place, begins] = game.part<Sieges>().bySector.try_emplace(&sector, Siege{now});
  if (begins) std::ranges::for_each(defenders, [](Player* defender) { promisePoints(*defender); });
  Siege& siege = place->second;
  if (!siege.arrived) {
    if (now >= siege.endsAt) sendWave(game, sector, site, siege);
    return;
  }
  const std::vector<int> ships = waveShips(sector);
  for (const int id : ships)
    if (Entity& ship = *sector.find(id); !ship.prey) ship.prey = site.id;
  const int wave = outpost["wave"].number();
  if (ships.empty()) sector.push({"onWaveCleared", Value::object({{"wave_id", wave}})});
  if (wave >= outpost_rules::kLastWave) {
    if (ships.empty()) winDefence(game, sector);
  } else if (ships.empty() || now >= siege.endsAt) {
    outpost.set("wave", wave + 1);
    siege = {ships.empty() ? now + kWaveBreath : now};
  }
}

void endWaves(Game& game, Sector& sector) {
  game.part<Sieges>().bySector.erase(&sector);
  vanishAll(game, sector, isInWave);
}

bool enjoysWavePause(Game& game, const Player& player) {
  return game.part<Sieges>().victors.contains(player.id);
}

void showRunningWave(Game& game, const SectorEntered& event) {
  const auto& sieges = game.part<Sieges>().bySector;
  const auto siege = sieges.find(&event.sector);
  if (siege == sieges.end()) return;
  if (event.player["faction"] == outpostOf(event.sector)["outpost_faction"]) promisePoints(event.player);
  if (siege->second.arrived) event.player.push(waveNews(event.sector, siege->second));
}

void endWavePause(Game& game, const SectorEntered& event) {
  if (event.from) game.part<Sieges>().victors.erase(event.player.id);
}

Value beatWaveCommand(CommandCall& call) {
  Entity& ship = call.ship(1);
  Sector& sector = *ship.pilot->sector;
  for (const int id : waveShips(sector)) {
    Entity& pirate = *sector.find(id);
    strike(call.game, sector, ship, pirate, {.power = pirate.record["maxshield"].real()});
  }
  return {};
}

}  // namespace quennary::server
