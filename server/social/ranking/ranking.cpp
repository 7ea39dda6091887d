#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <unordered_map>

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/social/alliances/alliance.h"
#include "server/social/pvp/pvp.h"

// The rankings. A shared record keeps a summary and the tallies of every player who has logged in, so that
// absent players need not be loaded. Scripted pilots aren't ranked.
namespace quennary::server {
namespace {

constexpr size_t kMostRows = 500;
constexpr int64_t kRankingDay = 86'400'000, kDaysUntilMonday = 4, kRankSeconds = 10;
constexpr int64_t kTableKept = 5000;
constexpr const char* kTallies[] = {
    "dp", "faction_outposts_destroyed", "pirate_outposts_destroyed", "pvp_kills", "npc_kills", "deaths"};

enum Period { day, week, month, total };
constexpr const char* kPeriods[] = {"day", "week", "month", "total"};
constexpr std::string_view kLeaguePeriods[] = {"lpDay", "lpWeek", "lpMonth", "lpTotal"};
constexpr std::string_view kTeamSizes[] = {"1x1", "3x3", "5x5"};

/// Counts the periods since 1970, in UTC; weeks begin on Monday.
int64_t periodOf(Period period, int64_t dayNumber) {
  const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(dayNumber))};
  const int64_t numbers[] = {dayNumber, (dayNumber - kDaysUntilMonday) / 7,
                             int(date.year()) * 12 + int(unsigned(date.month())), 0};
  return numbers[period];
}

int64_t currentPeriod(const Game& game, Period period) { return periodOf(period, game.now() / kRankingDay); }
Value& standings(Game& game) { return game.players.shared("ranking"); }

Value standingOf(Game& game, const Player& player) {
  const std::string id = std::to_string(player.id);
  if (!standings(game).has(id)) standings(game).set(id, Value::object({{"id", player.id}}));
  return standings(game)[id];
}

/// Copies what the player's own record knows better.
void refreshStanding(Game& game, Player& player) {
  if (player.id <= 0) return;
  Value standing = standingOf(game, player);
  standing.set("nick", player.nick);
  for (const char* key : {"faction", "dp", "dp_level", "picture_visible"})
    standing.set(key, player[key].integer());
  standing.set("fb_id", player["fb_id"].text());
  if (player["league"].isObject()) standing.set("league", player["league"].clone());
}

void refreshStandings(Game& game) {
  for (Player* player : game.players.present()) refreshStanding(game, *player);
}

/// Each kind of period keeps its tallies by number, for the present one and the one before.
void tally(Game& game, const Player& player, const char* what, int64_t amount) {
  if (player.id <= 0 || amount <= 0) return;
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

/// Orders the rows by the first of the keys, and among equals by the next ones; those in which all are 0
/// stay unranked. Every ranked row gets its "rank", and the best are returned.
Value ranked(std::vector<Value> rows, std::span<const char* const> keys) {
  std::erase_if(rows, [keys](const Value& row) {
    return std::ranges::all_of(keys, [&](const char* key) { return row[key].integer() == 0; });
  });
  std::ranges::stable_sort(rows, [keys](const Value& a, const Value& b) {
    for (const char* key : keys)
      if (a[key].integer() != b[key].integer()) return a[key].integer() > b[key].integer();
    return false;
  });
  Value best = Value::list();
  for (size_t place = 0; place < rows.size(); ++place) {
    rows[place].set("rank", place + 1);
    if (place < kMostRows) best.push(rows[place]);
  }
  return best;
}

struct Table {
  Value best;
  std::unordered_map<int64_t, Value> own;  ///< every player's row
  int64_t until = 0;
};
/// To sort all players takes long, so those who ask within a moment get the same table.
struct Tables {
  std::map<std::string, Table> byName;
};

template <class MakeRow>
const Table& rankPilots(Call& call, const std::string& name, std::span<const char* const> keys,
                        MakeRow makeRow) {
  Table& table = call.game.part<Tables>().byName[name];
  if (call.game.now() < table.until && table.own.contains(call.player.id)) return table;
  refreshStandings(call.game);
  table = {.until = call.game.now() + kTableKept};
  std::vector<Value> rows;
  for (const auto& [id, standing] : standings(call.game).entries()) {
    rows.push_back(makeRow(standing));
    table.own[standing["id"].integer()] = rows.back();  // shares its entries, and so gets the rank too
  }
  table.best = ranked(std::move(rows), keys);
  return table;
}

template <Period period>
bool sendPilotRanking(Call& call) {
  const int64_t number = currentPeriod(call.game, period);
  const Table& table = rankPilots(call, kPeriods[period], kTallies, [number](const Value& standing) {
    return regularRow(standing, period, number);
  });
  call.reply(Value::object({{"ranking", table.best}}));
  call.player.push({"onSendOwnRanking", Value::object({{"player", table.own.at(call.player.id)}})});
  return true;
}

bool sendLeagueRanking(Call& call) {
  const std::string league = call.text(0), size = call.text(1);
  const auto period = std::ranges::find(kLeaguePeriods, call.text(2));
  if (period == std::end(kLeaguePeriods) || std::ranges::count(kLeagues, league) == 0 ||
      std::ranges::count(kTeamSizes, size) == 0)
    return false;
  constexpr const char* kKeys[] = {"pvp_lp", "pvp_kills", "pvp_deaths"};
  const Table& table = rankPilots(call, league + size + call.text(2), kKeys, [&](const Value& standing) {
    return leagueRow(call.game, standing, standing["league"][league][size], Period(period - kLeaguePeriods));
  });
  call.reply(Value::object({{"league_ranking", table.best}}));
  call.player.push({"onSendOwnLeagueRanking", Value::object({{"player", table.own.at(call.player.id)}})});
  return true;
}

/// The ranks are those that decide the weekly competition, so alliances with equal points share one.
bool sendAllianceRanking(Call& call) {
  std::vector<Value> rows;
  Value own = Value::object();
  for (const Alliance& alliance : Alliance::all(call.game)) {
    Value row = Value::object(
        {{"name", alliance.name()}, {"rank", alliance.weeklyRank()}, {"dp", alliance.weeklyPoints()}});
    for (const char* key : {"faction", "first_places", "second_places", "third_places", "last_week_rank"})
      row.set(key, alliance.record[key].integer());
    if (alliance.statusOf(call.player) > 0) own = row;
    rows.push_back(row);
  }
  std::ranges::stable_sort(rows, {}, [](const Value& row) { return row["rank"].integer(); });
  Value best = Value::list();
  for (size_t place = 0; place < std::min(rows.size(), kMostRows); ++place) best.push(rows[place]);
  call.reply(Value::object({{"ranking", best}}));
  call.player.push({"onOwnAllianceRanking", Value::object({{"alliance", own}})});
  return true;
}

/// The place by domination points of all time, which profiles and member lists show; 0 without any.
void updateRank(Game& game, Player& player) {
  if (player.id <= 0) return;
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
