#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "base/random.h"
#include "server/sectors/sector.h"

namespace quennary::server {

class Game;

/// One shot on its way to somebody, as it leaves the weapon.
struct Shot {
  double power = 0;  ///< what the shield loses; below 0 what it gains
  int action = 1;    ///< what clients are told that it does: 9 repairs, 13 mines
  Value effect;      ///< its picture
  Value about = {};  ///< more about the weapon, for whoever fired it
  bool critical = false;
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
  struct Lost {
    int uid;
    int64_t at;
  };
  std::vector<Lost> lost;  // players who wait for their next ship
  Random chance{77};
  int64_t number = 0;
};

/// Lets a shot arrive: tells everybody, and ends whoever has no shield left.
void strike(Game& game, Sector& sector, Entity& by, Entity& target, Shot shot);
/// Rewards, wreck and return of what was destroyed.
void destroy(Game& game, Sector& sector, Entity& victim, const Entity& by, Value& reward);
/// Ships without a pilot choose whom to attack, and fire.
void hunt(Game& game, Sector& sector, int64_t now);

}  // namespace quennary::server
