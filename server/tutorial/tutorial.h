#pragma once

#include <string_view>

// Other features ask for the current goal; the rest is shared by the files of this folder.
namespace quennary::server {

class Call;
class Game;
class Player;
struct MayHit;
struct SectorLeft;
struct Striking;

/// Empty while the player is in no lesson.
std::string_view currentGoal(const Player& player);

// The first fight, and invincibility while the client explains something: protection.cpp.
bool spawnWave(Call& call);
bool setGodMode(Call& call);
void endGodMode(Game& game, Player& player);
void protectPupils(Game& game, const MayHit& event);
void softenHits(Game& game, const Striking& event);
void removeWave(Game& game, const SectorLeft& event);

// When goals are reached, and what they need: goals.cpp.
/// Completes the current goal if what it asks for has happened, in whatever way.
void checkGoal(Game& game, Player& player);
/// Replaces what the current goal needs and the player has lost or spent, a few times at most.
void supplyGoal(Game& game, Player& player);
/// Whoever has enough, on whatever ship, needs no lesson on ammunition.
bool lacksAmmo(Game& game, const Player& player);
/// Whether the ship has bombs, or the lesson on them still brings some.
bool canDropBombs(Game& game, const Player& player);
/// The sector that the current goal takes place in, if it can't be left meanwhile; else empty.
std::string_view sectorOfGoal(const Player& player);

}  // namespace quennary::server
