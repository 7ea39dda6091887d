#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <map>
#include <unordered_map>

#include "rules/matches.h"
#include "server/game/calendar.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/social/alliances/alliance.h"

// The rankings. A shared record keeps a summary and the tallies of every player who has earned a place in any
// of them, so that absent players need not be loaded. Scripted pilots aren't ranked.
namespace quennary::server {
namespace {

constexpr size_t kMostRows = 500;
constexpr int64_t kRankSeconds = 10;
constexpr int64_t kTableKept = 5000;
constexpr const char* kTallies[] = {
    "dp", "faction_outposts_destroyed", "pirate_outposts_destroyed", "pvp_kills", "npc_kills", "deaths"};

enum Period { day, week, month, total };
constexpr const char* kPeriods[] = {"day", "week", "month", "total"};

/// Counts the periods since 1970.
int64_t periodOf(Period period, int64_t dayNumber) {
  const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(dayNumber))};
  const int64_t numbers[] = {dayNumber, weekOf(dayNumber * kDay),
                             int(date.year()) * 12 + int(unsigned(date.month())), 0};
  return numbers[period];
}

int64_t currentPeriod(const Game& game, Period period) { return periodOf(period, dayOf(game.now())); }
Value& standings(Game& game) { return game.players.sharedUntilSaved("ranking"); }

/// Only keepStanding() makes a new one last.
Value standingOf(Game& game, const Player& player) {
  const Value& known = standings(game)[std::to_string(player.id)];
  return known.isNone() ? Value::object({{"id", player.id}}) : known;
}
void keepStanding(Game& game, const Player& player, const Value& standing) {
  standings(game).set(std::to_string(player.id), standing);
}

/// With what the player's own record knows better.
Value currentStanding(Game& game, const Player& player) {
  Value standing = standingOf(game, player);
  standing.set("nick", player.nick);
  for (const char* key : {"faction", "dp", "dp_level", "picture_visible"})
    standing.set(key, player[key].integer());
  standing.set("fb_id", player["fb_id"].text());
  if (player["league"].isObject()) standing.set("league", player["league"].clone());
  return standing;
}

/// Most guests never earn anything, and would only make the record larger.
void refreshStanding(Game& game, Player& player) {
  if (!isHuman(player)) return;
  const Value standing = currentStanding(game, player);
  if (player["dp"].integer() > 0 || player["league"].isObject()) keepStanding(game, player, standing);
}

void refreshStandings(Game& game) {
  for (Player* player : game.players.present()) refreshStanding(game, *player);
}

/// Each kind of period keeps its tallies by number, for the present one and the one before.
void tally(Game& game, const Player& player, const char* what, int64_t amount) {
  if (!isHuman(player) || amount <= 0) return;
  Value standing = standingOf(game, player);
  for (const Period period : {day, week, month, total}) {
    const int64_t number = currentPeriod(game, period);
    const Value before = standing[kPeriods[period]];
    Value kept = Value::object();
    for (const std::string& key : {std::to_string(number - 1), std::to_string(number)})
      if (before.has(key)) kept.set(key, before[key]);
    Value& counts = kept.entry(std::to_string(number));
    counts.set(what, counts[what].integer() + amount);
    standing.set(kPeriods[period], kept);
  }
  keepStanding(game, player, standing);
}

void tallyDeed(Game& game, const DeedDone& done) {
  if (done.deed == Deed::earnDp) tally(game, done.player, "dp", done.amount);
  if (done.deed == Deed::kill) tally(game, done.player, "npc_kills", done.amount);
  if (done.deed == Deed::killPlayer) tally(game, done.player, "pvp_kills", done.amount);
  if (done.deed != Deed::destroyOutpost) return;
  const int owner = done.details["faction"].number();
  tally(game, done.player,
        owner == 1 || owner == 2 ? "faction_outposts_destroyed" : "pirate_outposts_destroyed", done.amount);
}

void tallyDeath(Game& game, const Destroyed& event) {
  if (event.victim.pilot) tally(game, *event.victim.pilot, "deaths", 1);
}

Value pilotRow(const Value& standing) {
  Value row = Value::object();
  for (const char* key : {"id", "nick", "faction", "dp_level", "picture_visible", "fb_id"})
    if (standing.has(key)) row.set(key, standing[key]);
  return row;
}

Value regularRow(const Value& standing, Period period, int64_t number) {
  Value row = pilotRow(standing);
  const Value& counts = standing[kPeriods[period]];
  for (const char* key : kTallies) {
    row.set(key, counts[std::to_string(number)][key].integer());
    row.set(fmt::format("last_{}", key), counts[std::to_string(number - 1)][key].integer());
  }
  if (period == total) row.set("dp", standing["dp"].integer());
  return row;
}

Value leagueRow(const Game& game, const Value& standing, const Value& scores, Period ranked) {
  constexpr const char* kNames[][3] = {
      {"lp", "lp", "pvp_lp"}, {"kills", "pvp_kills", "pvp_kills"}, {"deaths", "pvp_deaths", "pvp_deaths"}};
  Value row = pilotRow(standing);
  for (const auto& [stored, stem, shown] : kNames) {
    for (const Period period : {day, week, month, total}) {
      const std::string key = fmt::format("{}_{}", stem, kPeriods[period]);
      int64_t sum = period == total ? scores[key].integer() : 0;
      for (const auto& [number, score] : scores["days"].entries())
        if (period != total &&
            periodOf(period, Value(number.view()).integer()) == currentPeriod(game, period))
          sum += score[stored].integer();
      row.set(key, sum);
      if (period == ranked) row.set(shown, sum);
    }
  }
  return row;
}

/// What decides between two players: the first number in which they differ.
using Scores = std::array<int64_t, std::size(kTallies)>;

Scores regularScores(const Value& standing, Period period, int64_t number) {
  const Value& counts = standing[kPeriods[period]][std::to_string(number)];
  Scores scores{};
  for (size_t i = 0; i < scores.size(); ++i) scores[i] = counts[kTallies[i]].integer();
  if (period == total) scores[0] = standing["dp"].integer();
  return scores;
}

struct Table {
  Value best = Value::list();
  std::unordered_map<int64_t, size_t> ranks = {};  ///< by player; without those who have no points
  int64_t until = 0;
};
/// To sort all players takes long, so those who ask within a moment get the same table.
struct Tables {
  std::map<std::string, Table> byName;
};

template <class ScoresOf, class MakeRow>
const Table& rankPilots(Game& game, const std::string& name, ScoresOf scoresOf, MakeRow makeRow) {
  Table& table = game.part<Tables>().byName[name];
  if (game.now() < table.until) return table;
  refreshStandings(game);
  table = {.until = game.now() + kTableKept};
  std::vector<std::pair<Scores, const Value*>> all;
  for (const auto& [id, standing] : standings(game).entries())
    if (const Scores scores = scoresOf(standing); scores != Scores{}) all.emplace_back(scores, &standing);
  std::ranges::stable_sort(all, std::greater(), [](const auto& one) { return one.first; });
  for (const auto& [scores, standing] : all) {
    const size_t rank = table.ranks.size() + 1;
    table.ranks[(*standing)["id"].integer()] = rank;
    if (rank > kMostRows) continue;
    Value row = makeRow(*standing);
    row.set("rank", rank);
    table.best.push(row);
  }
  return table;
}

template <class MakeRow>
Value ownRow(Call& call, const Table& table, MakeRow makeRow) {
  Value row = makeRow(currentStanding(call.game, call.player));
  if (const auto rank = table.ranks.find(call.player.id); rank != table.ranks.end())
    row.set("rank", rank->second);
  return row;
}

bool mayAsk(const Call& call) {
  return call.game.limits.admit(limits::kLargeAnswers, call.player.id, call.game.now());
}

template <Period period>
bool sendPilotRanking(Call& call) {
  if (!mayAsk(call)) return false;
  const int64_t number = currentPeriod(call.game, period);
  const auto row = [number](const Value& standing) { return regularRow(standing, period, number); };
  const auto scores = [number](const Value& standing) { return regularScores(standing, period, number); };
  const Table& table = rankPilots(call.game, kPeriods[period], scores, row);
  call.reply(Value::object({{"ranking", table.best}}));
  call.player.push({"onSendOwnRanking", Value::object({{"player", ownRow(call, table, row)}})});
  return true;
}

bool sendLeagueRanking(Call& call) {
  const std::string league = call.text(0), size = call.text(1);
  const auto period = std::ranges::find(match_rules::kPeriods, call.text(2));
  if (period == std::end(match_rules::kPeriods) || std::ranges::count(match_rules::kLeagues, league) == 0 ||
      std::ranges::count(match_rules::kTeamSizes, size) == 0 || !mayAsk(call))
    return false;
  const auto row = [&](const Value& standing) {
    return leagueRow(call.game, standing, standing["league"][league][size],
                     Period(period - match_rules::kPeriods));
  };
  const auto scores = [&](const Value& standing) {
    if (standing["league"][league][size].isNone()) return Scores{};
    const Value played = row(standing);
    return Scores{played["pvp_lp"].integer(), played["pvp_kills"].integer(), played["pvp_deaths"].integer()};
  };
  const Table& table = rankPilots(call.game, league + size + call.text(2), scores, row);
  call.reply(Value::object({{"league_ranking", table.best}}));
  call.player.push({"onSendOwnLeagueRanking", Value::object({{"player", ownRow(call, table, row)}})});
  return true;
}

/// The ranks are those that decide the weekly competition, so alliances with equal points share one.
bool sendAllianceRanking(Call& call) {
  if (!mayAsk(call)) return false;
  std::vector<std::pair<int64_t, Alliance>> all;
  for (const Alliance& alliance : Alliance::all(call.game))
    all.emplace_back(alliance.weeklyPoints(), alliance);
  const auto points = [](const auto& one) { return one.first; };
  std::ranges::stable_sort(all, std::greater(), points);
  Value best = Value::list(), own = Value::object();
  for (size_t place = 0; place < all.size(); ++place) {
    const auto& [dp, alliance] = all[place];
    const bool isOwn = alliance.statusOf(call.player) > 0;
    if (place >= kMostRows && !isOwn) continue;
    const auto equals = std::ranges::lower_bound(all, dp, std::greater(), points);
    Value row = Value::object({{"name", alliance.name()}, {"rank", equals - all.begin() + 1}, {"dp", dp}});
    for (const char* key : {"faction", "first_places", "second_places", "third_places", "last_week_rank"})
      row.set(key, alliance.record[key].integer());
    if (isOwn) own = row;
    if (place < kMostRows) best.push(row);
  }
  call.reply(Value::object({{"ranking", best}}));
  call.player.push({"onOwnAllianceRanking", Value::object({{"alliance", own}})});
  return true;
}

/// The place by domination points of all time, which profiles and member lists show; 0 without any.
void updateRank(Game& game, Player& player) {
  if (!isHuman(player)) return;
  refreshStanding(game, player);
  const int64_t points = player["dp"].integer();
  int64_t rank = points > 0 ? 1 : 0;
  for (const auto& [id, standing] : standings(game).entries())
    if (points > 0 && standing["dp"].integer() > points) ++rank;
  player.set("rank", rank);
  if (Entity* const ship = game.world.shipOf(player)) ship->record.set("rank", rank);
}

void updateRanks(Game& game, int64_t now) {
  if (now / 1000 % kRankSeconds != 0) return;
  for (Player* player : game.players.present()) updateRank(game, *player);
}

Value fillRankingCommand(CommandCall& call) {
  for (int64_t i = 1; i <= std::min<int64_t>(call.word(1).integer(), 2 * kMostRows); ++i) {
    const Value standing = Value::object(
        {{"id", -i}, {"nick", fmt::format("[Bot]Rival{}", i)}, {"faction", 1 + i % 2}, {"dp", 100'000 / i}});
    standings(call.game).set(std::to_string(-i), standing);
  }
  return {};
}

constexpr Request kRequests[] = {
    {.name = "getAllianceWeekRanking", .run = sendAllianceRanking, .answer = "onAllianceRankingWeekly"},
    {.name = "getDailyRanking", .run = sendPilotRanking<day>, .answer = "onSendDailyRanking"},
    {.name = "getGlobalRanking", .run = sendPilotRanking<total>, .answer = "onSendGlobalRanking"},
    {.name = "getLeagueRanking", .run = sendLeagueRanking, .answer = "onSendLeagueRanking", .values = 3},
    {.name = "getMonthRanking", .run = sendPilotRanking<month>, .answer = "onSendMonthRanking"},
    {.name = "getWeekRanking", .run = sendPilotRanking<week>, .answer = "onSendWeekRanking"},
};
constexpr Listener kListeners[] = {listen<tallyDeed>(), listen<tallyDeath>()};
constexpr Command kCommands[] = {
    {"fill-ranking", fillRankingCommand, "COUNT", "adds so many made-up pilots to the ranking of all time"},
};

}  // namespace

const Feature ranking{.name = "ranking",
                      .requests = kRequests,
                      .enter = updateRank,
                      .leave = refreshStanding,
                      .second = updateRanks,
                      .listeners = kListeners,
                      .commands = kCommands};

}  // namespace quennary::server
