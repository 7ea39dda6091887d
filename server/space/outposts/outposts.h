#pragma once

#include <cstdint>

#include "base/value.h"
#include "rules/outposts.h"

// Outposts as other features see them. A sector has at most one. Its record is "outpost" in the sector's row
// and lasts across restarts; the entity that stands in the sector is a copy that this feature keeps in step.
// Besides what clients read, the record of one that a player has built has "builder_id", the Player::id.
namespace quennary::server {

class Call;
class Game;
class Player;
class Sector;
struct Entity;

/// The record; none in a sector without an outpost. After writing into it, call publishOutpost().
Value outpostOf(const Sector& sector);
/// Null until somebody has entered the sector.
Entity* outpostEntity(const Sector& sector);
/// Whether it is finished and has a shield.
bool isStanding(const Value& outpost);
/// Whether the ship attacks in a wave whose time isn't up yet.
bool isInRunningWave(const Game& game, const Entity& ship);
/// Its row in outposts.json; none for a level that the type doesn't have.
const Value& outpostLevel(const Game& game, int type, int level);
/// Stores the record, copies it to the entity and tells everybody's map.
void publishOutpost(Game& game, Sector& sector);
/// Lets it fall without a fight, as when its alliance is dissolved.
void razeOutpost(Game& game, Sector& sector);

/// A player asks for something that is possible at this outpost and would be done now. A listener may forbid
/// it, and one that allows what costs more than credits takes that at once. Battlestars are forbidden unless
/// a listener allows them; one that is built belongs to the player's "alliance_id" and "alliance_name".
struct OutpostOrder {
  enum Kind { build, upgrade, speedUp };
  Call& call;
  Sector& sector;
  Kind kind;
  int type, level;  ///< that it will have
  bool& allowed;    ///< so far: anybody may build, and the builder may do the rest
};

/// A construction has begun, and the sector is claimed for the builder's faction.
struct OutpostBegun {
  Sector& sector;
  Player& builder;
};

/// A construction is finished. The record tells by whom; after a lost defence it is the pirates'.
struct OutpostBuilt {
  Sector& sector;
};

/// It has reached a new level.
struct OutpostUpgraded {
  Sector& sector;
};

/// It was destroyed, razed or given up.
struct OutpostLost {
  Sector& sector;
  const Value& before;  ///< the record as it was
  Player* destroyer;    ///< null unless a player has dealt most damage
};

/// A transfer through a battlestar has left this fee, which no builder collects.
struct BattlestarFee {
  Sector& sector;
  int64_t item, amount;
};

}  // namespace quennary::server
