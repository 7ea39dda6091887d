#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "base/random.h"
#include "rules/combat.h"
#include "server/space/world/sector.h"

// The fight as other features see it. They deal damage with strike(), and take part through the events below:
// `listen<onKilling>()` in their Feature. A handler may change what the event hands it by reference, and may
// add entities, but removes none.
namespace quennary::server {

class Game;

/// One shot as it leaves the weapon.
struct Shot {
  double power = 0;  ///< what the shield loses before the target's protection; below 0 what it gains
  int action = 1;    ///< see ActionId
  Value effect = {};
  int damageType = DamageType::none;
  bool critical = false;
  Value about = {};     ///< more targeter values: cooldown, ammunition, rewards
  Value onTarget = {};  ///< more target values: "radius", the path of a projectile
};

/// Asks whether a ship may hit something. Outposts, towers and dummies make themselves targets here.
struct MayHit {
  const Sector& sector;
  const Entity& by;
  const Entity& target;
  int action;
  bool& allowed;  ///< so far: enemy NPCs, enemy pilots where PvP is on, rocks for mining, friends for repairs
};

/// A shot is about to arrive. Bonuses and limits change its power here; for mining that is the units.
struct Striking {
  Sector& sector;
  Entity& by;
  Entity& target;
  Shot& shot;
};

/// A shot has arrived and everybody has been told. If it was the last, Destroyed follows.
struct Hit {
  Sector& sector;
  Entity& by;
  Entity& target;
  const Shot& shot;
  int64_t damage;  ///< what the shield has really lost; below 0 what it has gained
};

/// The shot that is about to be sent takes the last of a shield.
struct Killing {
  Sector& sector;
  Entity& victim;
  const Entity& by;
  Player* winner;  ///< dealt most damage; null when that was no player
  Value& reward;   ///< the action's targeter values: drops and the shares of a group go here
  bool& stays;     ///< set it for a wreck that isn't removed
};

/// A pilot whose ship was destroyed is about to come back, at home unless a handler names another sector.
struct Respawning {
  Player& player;
  Sector*& sector;
};

struct Bounty {
  int64_t credits = 0, xp = 0, dp = 0;
};

/// The winner of a fight is about to be paid. Bonuses change the bounty here.
struct Rewarding {
  Sector& sector;
  const Entity& victim;
  const Entity& by;  ///< fires the last shot
  Player& winner;
  Bounty& bounty;
  Value& shown;  ///< the action's targeter values
};
/// What the player gets of a bounty, or of a share in it, with the Pirate Hunter pack.
Bounty withPack(const Game& game, const Player& player, const Entity& victim, Bounty bounty);
void payBounty(Game& game, Player& player, const Bounty& bounty);
constexpr int64_t kBountyPause = 600'000;  // milliseconds until the same pilot or outpost counts again
/// Whether the player may be paid for that now, which then has to wait: friends on both sides could otherwise
/// get rich on each other.
bool claimOnce(Game& game, Player& player, std::string_view what, int64_t pause);
/// Reports the deed of having destroyed that ship.
void countKill(Game& game, const Sector& sector, const Entity& victim, Player& player);

/// An armed NPC has a prey and is ready to attack; asked five times a second. A tactic that takes the turn
/// sets `handled`, and `readyAt` when it has attacked; the usual ones are in space/ships/tactics.cpp. Unlike
/// other handlers it may strike() and remove entities; those after it must check `handled` first.
struct NpcAttack {
  Sector& sector;
  Entity& ship;
  Entity& prey;
  int64_t& readyAt;
  bool& handled;
};

bool mayHit(Game& game, const Sector& sector, const Entity& by, const Entity& target, int action = 1);
/// Lets a shot arrive and tells everybody. Whoever has no shield left is destroyed, so `target` may be gone
/// afterwards.
void strike(Game& game, Sector& sector, Entity& by, Entity& target, Shot shot);
/// Takes an NPC out of the sector without an explosion or a reward. It respawns like a destroyed one.
void vanish(Game& game, Sector& sector, Entity& npc);
void vanishAll(Game& game, Sector& sector, const std::function<bool(const Entity&)>& matches);
/// Keeps the sector's entities that match from respawning, also those that are destroyed already.
void stopReturns(Game& game, Sector& sector, bool (*matches)(const Entity&));
/// Lets nothing that was destroyed in the sector respawn before that time.
void postponeReturns(Game& game, const Sector& sector, int64_t until);
/// Shows a shot that flies past `target`, or towards `degrees` without one. `report` has "effect" and "slot",
/// and may have more of "onSetTargetMissed".
void miss(Game& game, Sector& sector, const Entity& by, const Entity* target, int degrees, Value report);
/// Sends an action as it is, for what only has to be seen.
void sendAction(Game& game, Sector& sector, int action, const Entity& by, const Entity& target, Value about,
                Value onTarget);

/// What changes a ship for a while. Clients are told, and so is whoever arrives meanwhile.
struct Modifier {
  std::string name;  ///< see ModifierName
  int64_t duration = 0;
  double part = 0;         ///< what modifierPart() gives while it runs
  double speedFactor = 1;  ///< multiplied with those of the ship's other modifiers
  bool cloaks = false;
  bool silences = false;  ///< the ship can't fire
  Value effect = {};
};
/// Replaces one of the same name. `about` is the action's targeter values.
void addModifier(Game& game, Sector& sector, const Entity& by, Entity& target, Modifier modifier,
                 Value about = {});
void removeModifier(Game& game, Sector& sector, Entity& ship, std::string_view name);
/// 0 unless it runs.
double modifierPart(Game& game, const Entity& ship, std::string_view name);
bool hasModifier(Game& game, const Entity& ship, std::string_view name);
bool isSilenced(Game& game, const Entity& ship);
inline bool isCloaked(const Entity& ship) { return ship.record["visible"].integer(1) == 0; }
inline bool isSpectator(const Entity& ship) { return ship.ready() == ReadyState::READY_STATE_SPECTATOR; }
inline bool isDummy(const Entity& entity) { return entity.record["typ"].view() == "targetdummy"; }
/// Slows the target for so many milliseconds, and for less long the better it resists.
void jam(Game& game, Sector& sector, const Entity& by, Entity& target, bool silences,
         int64_t duration = 4000);

/// The chance of all fights. The control command `luck off` makes it fair: see roll() and spread().
Random& chanceOf(Game& game);
/// True with that probability; without luck, when it is more likely than not.
bool roll(Game& game, double probability);
/// 0.9 to 1.1; without luck 1.
double spread(Game& game);

double distanceBetween(const Entity& a, const Entity& b);

}  // namespace quennary::server
