#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "base/random.h"
#include "server/space/world/sector.h"

namespace quennary::server {

class Game;
class Call;

/// One shot on its way to somebody, as it leaves the weapon.
struct Shot {
  double power = 0;  ///< what the shield loses; below 0 what it gains
  int action = 1;    ///< what clients are told that it does: 9 repairs, 13 mines
  Value effect;      ///< its picture
  Value about = {};  ///< more about the weapon, for whoever fired it
  bool critical = false;
};

/// A weapon that can fire now, with its best ammunition.
struct Load {
  Text kind;  ///< of the ammunition
  Value weapon, ammo;
  int slot = 0;
  double power() const { return ammo["power_level_" + std::to_string(level)].real(); }
  int level = 0;
};

/// Who fires at whom, and who comes back when.
struct Combat {
  /// What a player's ship does until it is told to stop.
  struct Trigger {
    int slot = 0, target = -1, angle = 0;
  };
  std::unordered_map<int, Trigger> held;                              // by the ship's id
  std::unordered_map<int, std::unordered_map<int, int64_t>> readyAt;  // by ship and slot
  std::unordered_map<int, std::unordered_map<int, double>> damage;    // by victim and who has dealt it
  std::unordered_map<int, int64_t> lastHit;
  struct Return {
    Sector* sector;
    Entity like;
    int64_t at;
  };
  std::vector<Return> returns;
  /// On its way to a place, and what it was loaded with.
  struct Bomb {
    Sector* sector;
    int by;
    double x, y;
    Load load;
    int64_t at;
  };
  std::vector<Bomb> bombs;
  struct Boost {
    int slot;
    double part;  // of what it changes
    int64_t until;
  };
  std::unordered_map<int, std::vector<Boost>> boosts;  // by ship
  struct Lost {
    int uid;
    int64_t at;
  };
  std::vector<Lost> lost;  // players who wait for their next ship
  Random chance{77};
  int64_t number = 0;
};

/// None while the weapon cools, or without ammunition.
std::optional<Load> loaded(Game& game, Player& player, const Entity& ship, int slot);
/// Takes what one shot needs, and says what the client is told of the weapon.
Value spend(Game& game, Player& player, const Entity& ship, const Load& load);
bool mayHit(const Sector& sector, const Entity& by, const Entity& target, int action);
/// How much a booster of that slot changes for the ship now; 0 without one.
double boost(Game& game, int ship, int slot);

constexpr int kShieldBooster = 11, kDamageBooster = 12, kSpeedBooster = 13, kReloadBooster = 14, kCloak = 15,
              kRepairBooster = 16;
bool startBooster(Game& game, Player& player, Entity& ship, int slot);
bool throwBomb(Call& call);
void explode(Game& game, const Combat::Bomb& bomb);

/// Lets a shot arrive: tells everybody, and ends whoever has no shield left.
void strike(Game& game, Sector& sector, Entity& by, Entity& target, Shot shot);
/// Rewards, wreck and return of what was destroyed.
void destroy(Game& game, Sector& sector, Entity& victim, const Entity& by, Value& reward);
/// Ships without a pilot choose whom to attack, and fire.
void hunt(Game& game, Sector& sector, int64_t now);

}  // namespace quennary::server
