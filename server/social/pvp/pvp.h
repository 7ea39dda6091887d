#pragma once

#include <string_view>

// Quick matches as other features see them. What a player has scored is kept in the record as
// "league": {LEAGUE: {SIZE: {lp_total, pvp_kills_total, pvp_deaths_total, days: {DAY: {lp, kills,
// deaths}}}}}, where LEAGUE and SIZE are those of match_rules and DAY counts the days since 1970; the last 31
// days are kept.
namespace quennary::server {

class Call;
class Game;
class Player;
class Sector;
struct FightGroup;

/// One of match_rules::kLeagues, by the ship that the player flies.
std::string_view leagueOf(const Game& game, const Player& player);

/// 1, 3 or 5: the size in whose tables and arena a team of any size plays.
constexpr int rankedSize(int teamSize) { return teamSize >= 5 ? 5 : teamSize >= 3 ? 3 : 1; }

/// Whether the team still searches, and the player has its league and the level for matches.
bool fitsTeam(const Game& game, const FightGroup& team, const Player& player);

/// The arena of the match that keeps the place of a player who has left the game; null if none does.
const Sector* arenaFor(Game& game, const Player& player);

/// Founds a team with the size, minimums and beginner mark of `crew`, which waits for members and opponents.
/// False when the caller may not play a match now.
bool searchMatch(Call& call, const FightGroup& crew);

}  // namespace quennary::server
