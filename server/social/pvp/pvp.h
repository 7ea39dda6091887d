#pragma once

#include <cstdint>
#include <string_view>

// Quick matches as other features see them. What a player has scored is kept in the record as
// "league": {LEAGUE: {SIZE: {lp_total, pvp_kills_total, pvp_deaths_total, days: {DAY: {lp, kills,
// deaths}}}}}, where SIZE is "1x1", "3x3" or "5x5" and DAY counts the days since 1970; the last 31 days are
// kept.
namespace quennary::server {

class Game;
class Player;
struct FightGroup;

/// "starter", "assault", "battle" or "capital", by the ship that the player flies.
std::string_view leagueOf(const Game& game, const Player& player);

/// 1, 3 or 5: the size in whose tables and arena a team of any size plays.
constexpr int rankedSize(int teamSize) { return teamSize >= 5 ? 5 : teamSize >= 3 ? 3 : 1; }

/// Founds a team that waits for members and opponents. The leader must be in no group.
FightGroup& searchMatch(Game& game, Player& leader, int size);

/// A player has stayed to the end of a match, and the record has the result.
struct MatchScored {
  Player& player;
  std::string_view league, size;
  int64_t points, kills, deaths;
};

}  // namespace quennary::server
