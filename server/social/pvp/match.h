#pragma once

#include <array>
#include <list>
#include <map>

#include "server/social/groups/group_rules.h"
#include "server/social/pvp/pvp.h"
#include "server/space/travel/travel.h"

// What the files of this feature share.
namespace quennary::server {

/// Two started groups in one arena, from the countdown until the last player has read the log. A side's ships
/// count as its faction there, whichever their pilots belong to.
struct Match {
  struct Score {
    int64_t kills = 0, deaths = 0;
  };
  struct Side {
    std::string group;
    int faction = 0;
    int lives = 0;  ///< ships that it may still lose
    int kills = 0;
    int station = 0;      ///< id of the entity
    int64_t absence = 0;  ///< for how long none of its pilots was there, in all
  };

  Sector* arena = nullptr;
  int size = 0;
  std::array<Side, 2> sides = {};
  std::map<int64_t, Score> scores = {};  ///< by player, of those who have arrived
  int64_t jumpsAt = 0;
  int64_t watchedAt = 0;  ///< when absences were last counted
  int64_t endedAt = 0;    ///< 0 while it runs

  int64_t endsAt() const;
};

struct Matches {
  std::list<Match> running;
};

/// In the record of a player whose match has begun, until he leaves it or is told of its end: true while it
/// goes on, then its result.
inline constexpr std::string_view kInMatch = "in_match";
inline bool isArena(const Sector& sector) { return sector.row["kind"].view() == "match"; }
/// Empty while the side's group is gone.
std::vector<Player*> pilotsOf(Game& game, const Match::Side& side);
/// Whether a player of that side has lost the line and may still come back. The others don't wait for long.
bool isAwaited(Game& game, const Match::Side& side);

// arena.cpp
/// Starts the match of two full groups.
void beginMatch(Game& game, FightGroup& first, FightGroup& second);
void runMatches(Game& game, int64_t now);
void equipForArena(Game& game, const Arriving& event);
void showMatchClock(Game& game, const SectorEntered& event);
void respawnInArena(Game& game, const Respawning& event);
void judgeArenaHit(Game& game, const MayHit& event);
void countArenaKill(Game& game, const Killing& event);

// results.cpp
/// Ends the match if it is decided, and pays and tells its players.
void judgeMatch(Game& game, Match& match, int64_t now);
/// Pays the player for the match that has ended, and tells its result.
void receiveResult(Game& game, Player& player);

}  // namespace quennary::server
