#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "server/game/game.h"
#include "server/space/combat/combat.h"
#include "server/tutorial/tutorial.h"

namespace quennary::server {
namespace {

constexpr double kWaveDistance = 520, kWaveSpread = 0.45, kWaveTurn = 2.4;  // units, and two angles

constexpr double kFirstMissionDamage = 0.25;

struct Pupils {
  std::set<int64_t> invincible;     // by Player::id
  std::map<int64_t, int64_t> wave;  // the last one that was sent
};

/// The user whose first fight it belongs to; 0 for anything else.
int64_t pupilOf(const Entity& ship) {
  return ship.kind["key"].view().starts_with("tutorial") ? ship.record["quest_owner"].integer() : 0;
}

std::vector<int> waveOf(const Sector& sector, const Player& player) {
  std::vector<int> ships;
  for (const auto& ship : sector.entities())
    if (pupilOf(*ship) == player.uid) ships.push_back(ship->id);
  return ships;
}

bool isFirstFight(const Player& player) {
  return player.sector && player.sector->row["kind"].view() == "tutorial";
}

/// Goals may be left open for good, so they protect only where beginners fly.
bool isAmongBeginners(const Player& player) {
  return player.sector && !player.sector->row["pvp_allowed"].flag() &&
         player.sector->row["danger_level"].integer() <= 1;
}

bool isInvincible(Game& game, const Player& player) {
  return game.part<Pupils>().invincible.contains(player.id) && isAmongBeginners(player);
}

}  // namespace

/// A client that has begun anew asks for the first wave again, and after a lost ship for the last one.
bool spawnWave(Call& call) {
  Game& game = call.game;
  Player& player = call.player;
  const Entity* const ship = game.world.shipOf(player);
  if (!ship || currentGoal(player) != "tutorial_first_fight") return false;
  Sector& sector = *player.sector;
  int64_t& last = game.part<Pupils>().wave[player.id];
  const int64_t wave = call.number(0);
  if ((wave != 1 && wave != last && wave != last + 1) || !waveOf(sector, player).empty()) return false;
  for (const Value& spawn : game.rules["spawns"].rows().items()) {
    if (spawn["sector"] != sector.row["name"] || spawn["kind"].view() != "tutorial") continue;
    if (spawn["wave"].integer() != wave) continue;
    double angle = double(wave - 1) * kWaveTurn;
    for (const Value& group : spawn["groups"].items())
      for (int64_t i = 0; i < group["count"].integer(); ++i, angle += kWaveSpread) {
        const double x = std::clamp(ship->x + kWaveDistance * std::cos(angle), 0.0, Sector::kSize);
        const double y = std::clamp(ship->y + kWaveDistance * std::sin(angle), 0.0, Sector::kSize);
        const Value owned = Value::object({{"quest_owner", player.uid}});
        game.world.send(sector, game.rules["npcs"][group["npc"].view()], x, y, owned).prey = player.uid;
      }
    last = wave;
    return true;
  }
  return false;
}

void removeWave(Game& game, const SectorLeft& event) {
  for (const int id : waveOf(event.sector, event.player)) vanish(game, event.sector, *event.sector.find(id));
}

bool setGodMode(Call& call) {
  endGodMode(call.game, call.player);
  if (call.number(0) != 1) return true;
  if (currentGoal(call.player).empty()) return false;
  if (!isFirstFight(call.player) &&
      !call.game.limits.admit(limits::kInvincibility, call.player.id, call.game.now()))
    return false;
  call.game.part<Pupils>().invincible.insert(call.player.id);
  return true;
}

void endGodMode(Game& game, Player& player) { game.part<Pupils>().invincible.erase(player.id); }

/// A newcomer stands still to aim and has three repair kits, and is to win the first mission even so.
void softenHits(Game&, const Striking& event) {
  const Player* const pupil = event.target.pilot;
  if (pupil && isAmongBeginners(*pupil) && !event.by.pilot && event.shot.power > 0 &&
      currentGoal(*pupil) == "t_money_1")
    event.shot.power *= kFirstMissionDamage;
}

/// Whoever can't be hit can't hit either, so that a goal which is left open is no advantage.
void protectPupils(Game& game, const MayHit& event) {
  const auto shields = [&](const Entity& one, const Entity& other) {
    if (one.pilot) return isInvincible(game, *one.pilot);
    return pupilOf(one) != 0 && pupilOf(one) != other.id;
  };
  if (event.allowed && (shields(event.by, event.target) || shields(event.target, event.by)))
    event.allowed = false;
}

}  // namespace quennary::server
