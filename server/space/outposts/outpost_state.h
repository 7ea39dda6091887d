#pragma once

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/space/combat/combat.h"
#include "server/space/outposts/outposts.h"

// What the files of this folder share. Other features use outposts.h.
namespace quennary::server {

inline int typeOf(const Value& outpost) { return outpost["outpost_type"].number(); }
inline bool isBeingBuilt(const Value& outpost) { return outpost["under_construction"].number() == 1; }
inline bool isOutpost(const Entity& entity) { return entity.record["typ"].view() == "outpost"; }
inline const Value& levelOf(const Game& game, const Value& outpost) {
  return outpostLevel(game, typeOf(outpost), outpost["outpost_level"].number());
}

// outpost_life.cpp
/// The sector of a player whose ship is beside its outpost; null otherwise.
Sector* besideOutpost(Call& call);
/// The players of the outpost's faction who are in its sector.
std::vector<Player*> defendersOf(const Sector& sector);
void beginConstruction(Game& game, Sector& sector, Player& builder, int type, int level);
void finishConstruction(Game& game, Sector& sector);
/// Reports the deed for the constructions that have ended since the builder was last told.
void countBuildings(Game& game, Player& builder);
void finishUpgrade(Game& game, Sector& sector);
void fall(Game& game, Sector& sector, Player* destroyer);
/// Makes the outpost what it was when the world began.
void restoreOutpost(Game& game, Sector& sector);

// outpost_fight.cpp
void judgeOutpostHit(Game& game, const MayHit& event);
void noteOutpostHit(Game& game, const Hit& event);
void rewardOutpostKill(Game& game, const Killing& event);
void onOutpostDestroyed(Game& game, const Destroyed& event);

// waves.cpp
/// How long all waves of the sector may take, in milliseconds; 0 where none come.
int64_t lengthOfWaves(const Game& game, const Sector& sector);
/// A second of the defence of a construction site.
void continueWaves(Game& game, Sector& sector, int64_t now);
void endWaves(Game& game, Sector& sector);
bool isInWave(const Entity& ship);
/// Whether the player has beaten the waves here and not left since.
bool enjoysWavePause(Game& game, const Player& player);
void showRunningWave(Game& game, const SectorEntered& event);
void endWavePause(Game& game, const SectorEntered& event);
Value beatWaveCommand(CommandCall& call);

// transfers.cpp
bool startTransfer(Call& call);
bool speedUpTransfer(Call& call);
bool buyTemporaryTransferSlot(Call& call);
bool collectOwnerFee(Call& call);
void informOfFees(Game& game, Player& player, Value& information);
void loseTransfers(Game& game, const OutpostLost& event);
/// Also at the login, as outposts fall while players are away.
void cancelLostTransfers(Game& game, Player& player);

}  // namespace quennary::server
