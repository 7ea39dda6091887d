#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "server/space/combat/combat.h"
#include "server/space/travel/travel.h"

// What the files of this folder share. Other features use combat.h.
namespace quennary::server {

class Call;

/// A weapon that can fire now, with the best ammunition that it has.
struct Load {
  Text kind;  ///< of the ammunition
  Value weapon, ammo;
  int slot = 0, level = 0;
  int perShot = 0;  ///< 0 when nothing is used up
  double power() const { return ammo["power_level_" + std::to_string(level)].real(); }
  int action() const { return ammo["actionId"].number(1); }
};

/// What a fight keeps for one ship.
struct Fighter {
  /// What a player's ship does until it is told to stop.
  struct Trigger {
    int slot = WeaponSlot::NONE, target = -1;
    int degrees = 0;      ///< where it fires without a target
    bool misses = false;  ///< the target is beside the aim
  } trigger;
  std::unordered_map<int, int64_t> readyAt;    ///< by slot
  std::unordered_map<int64_t, double> damage;  ///< by who has dealt it: the id of a player or of a thing
  int64_t lastHit = 0;
  bool retreats = false;       ///< a ship without a pilot is on its way home, and minds nobody
  double minedExperience = 0;  ///< the fraction of a point that mining has earned

  /// What a pilot has earned since the ship came into space, for the death screen.
  struct Life {
    int64_t xpAtStart = 0, dpAtStart = 0, credits = 0;
    static Life of(const Player& player);
  };
  std::optional<Life> life;

  struct Running {
    Modifier modifier;
    int64_t until;
  };
  std::vector<Running> modifiers;
  struct Repair {
    double perSecond;
    int seconds;  // that are left
  };
  std::vector<Repair> repairs;
};

/// Who fires at whom, what is on its way, and who comes back when.
struct Combat {
  std::unordered_map<int, Fighter> fighters;  // by the entity's id
  std::unordered_map<int, Sector*> modified;  // where the ships with modifiers are
  /// When the weapons are ready of players who have left the game, by player and slot.
  std::unordered_map<int64_t, std::unordered_map<int, int64_t>> cooling;
  struct Return {
    Sector* sector;
    Entity like;
    int64_t at;
  };
  std::vector<Return> returns;
  struct Bomb {
    Sector* sector;
    int by;
    double x, y;
    Load load;
    int64_t at;
  };
  std::vector<Bomb> bombs;
  Random chance{77};
  bool lucky = true;
  int64_t sequence = 0;
};

Fighter& fighterOf(Game& game, const Entity& ship);

bool hasRented(const Game& game, const Player& player, int pack);

/// None while the weapon cools, or without ammunition.
std::optional<Load> loaded(Game& game, Player& player, const Entity& ship, int slot);
/// The ship begins with the ammunition and the repair kits that it will use: what its pilot has chosen may be
/// used up, and a repair beam has only one kind.
void loadGuns(Game& game, const Arriving& event);
/// Takes what one shot needs, and returns what the client is told of the weapon.
Value spend(Game& game, Player& player, const Entity& ship, const Load& load);
/// Fires the held weapon once, if it is ready.
void fire(Game& game, Player& player, Entity& ship);
/// Whoever attacks can be seen.
void reveal(Game& game, Player& player, Entity& ship);
bool gunsAllowed(const Sector& sector);

bool useRepairKit(Game& game, Player& player, Entity& ship);
/// Jams what the pilot's guns are on.
bool useEmpDevice(Game& game, Player& player, Entity& ship);
bool startBooster(Game& game, Player& player, Entity& ship, int slot);
/// A second of the repairs that run for a ship.
void continueRepairs(Game& game, Sector& sector, Entity& ship);
bool throwBomb(Call& call);
void explode(Game& game, const Combat::Bomb& bomb);

void expireModifiers(Game& game, int64_t now);
/// The ship has a new record, in another sector.
void resumeModifiers(Game& game, Sector& sector, Entity& ship);

/// Pays the winner, and writes into `reward` what the last shot shows of that.
void reward(Game& game, Sector& sector, const Entity& victim, const Entity& by, Player& winner,
            Value& reward);
/// Takes what was destroyed out of the sector, and plans its return.
void wreck(Game& game, Sector& sector, Entity& victim, bool explodes = true);
/// Brings a pilot whose ship was destroyed back into space, at home.
bool resetShip(Call& call);
/// Ships without a pilot choose whom to attack, and fire.
void hunt(Game& game, Sector& sector, int64_t now);

}  // namespace quennary::server
