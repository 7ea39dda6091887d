#include "rules/items.h"
#include "server/game/calendar.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/progress/levels/levels.h"

// The bars of domination points. A player's record holds the points of the day and of the week, each with the
// end of the period it belongs to. What factions and alliances have gathered is shared, by the end of its
// week.
namespace quennary::server {
namespace {

constexpr int64_t kQualification = 100, kWeeksKept = 8;
constexpr int kDailyBar = 1;

/// A bar that many fill together. Each of them who has added enough gets the reward when it is full.
constexpr struct SharedBar {
  int type;
  const char *name, *memberOf, *share;  // the last two are keys of a player's record
} kSharedBars[] = {{2, "alliance", "alliance_id", "alliance_week_dp"}, {3, "faction", "faction", "week_dp"}};

int64_t endOfDay(const Game& game) { return (dayOf(game.now()) + 1) * kDay; }

Value stepsOf(const Rules& rules, int type) {
  Value steps = Value::list();
  for (const Value& row : rules["domination_rewards"].rows().items())
    if (row["dp_type"].integer() == type) steps.push(row);
  return steps;
}

std::string groupKey(const SharedBar& bar, const Player& player) {
  return bar.name + player[bar.memberOf].text();
}

int64_t gathered(Game& game, const SharedBar& bar, const Player& player) {
  return game.players.shared("domination")[player["week_dp_end"].text()][groupKey(bar, player)].integer();
}

void award(Player& player, const Value& step) {
  const int64_t item = step["reward_item_type_id"].integer();
  if (item == item::kSolar)
    giveMoney(player, Currency::solar, step["amount"].integer());
  else
    giveItems(player, item, step["amount"].integer());
  player.push({"onDpRewardAwarded",
               Value::object({{"dp_type", step["dp_type"]}, {"id", step["id"]}, {"reward", step}})});
}

/// For the week in the player's record, which may be over.
void awardSharedBars(Game& game, Player& player) {
  for (const SharedBar& bar : kSharedBars) {
    const Value goal = stepsOf(game.rules, bar.type).at(0);
    const std::string rewarded = std::string(bar.name) + "_rewarded_week";
    if (player[bar.share].integer() < kQualification || player[rewarded] == player["week_dp_end"] ||
        gathered(game, bar, player) < goal["barrier"].integer())
      continue;
    player.set(rewarded, player["week_dp_end"]);
    award(player, goal);
  }
}

Value barOf(const Rules& rules, int type, const std::string& prefix, int64_t points, int64_t end) {
  const Value steps = stepsOf(rules, type);
  return Value::object({{prefix + "_dp", points},
                        {prefix + "_endtime", end},
                        {"max_bar", steps.at(steps.size() - 1)["barrier"]},
                        {"rewards", steps},
                        {"text", ""}});
}

/// Ends the periods that are over. True if there was one.
bool beginPeriods(Game& game, Player& player) {
  const auto ended = [&](const char* key, int64_t end) { return player[key].integer(end) != end; };
  const bool newDay = ended("daily_dp_end", endOfDay(game));
  if (newDay) player.set("daily_dp", 0);
  if (ended("week_dp_end", endOfWeek(game))) {
    awardSharedBars(game, player);
    for (const SharedBar& bar : kSharedBars) player.set(bar.share, 0);
  }
  player.set("daily_dp_end", endOfDay(game));
  player.set("week_dp_end", endOfWeek(game));
  return newDay;
}

Value barsOf(Game& game, const Player& player) {
  Value personal = barOf(game.rules, kDailyBar, "daily", player["daily_dp"].integer(), endOfDay(game));
  Value bars = Value::object({{"personal_dp_status", personal}});
  for (const SharedBar& bar : kSharedBars) {
    const std::string name = bar.name;
    personal.set(name + "_qualification_dp", player[bar.share].integer());
    personal.set(name + "_qualification_max", kQualification);
    bars.set(name + "_dp_status",
             barOf(game.rules, bar.type, name, gathered(game, bar, player), endOfWeek(game)));
  }
  return bars;
}

void keepPeriodsCurrent(Game& game, Player& player) {
  if (!beginPeriods(game, player)) return;
  player.push({"onDpStatuses", barsOf(game, player)});
  player.push({"onDpStatusNullified", Value::object({{"dp_type", kDailyBar}, {"endtime", endOfDay(game)}})});
}

void watchPeriods(Game& game, int64_t) {
  for (Player* player : game.players.present()) keepPeriodsCurrent(game, *player);
}

void informOfDomination(Game& game, Player& player, Value& information) {
  const Value bars = barsOf(game, player);
  for (const auto& [key, bar] : bars.entries()) information.set(key, bar);
}

/// What has ended or was reached while the player was away.
void catchUp(Game& game, Player& player) {
  keepPeriodsCurrent(game, player);
  awardSharedBars(game, player);
}

bool sendDominationBars(Call& call) {
  call.player.push({call.answer, barsOf(call.game, call.player)});
  return true;
}

constexpr Request kRequests[] = {
    {.name = "getDpStatuses", .run = sendDominationBars, .answer = "onDpStatuses"},
};

}  // namespace

int64_t endOfWeek(const Game& game) { return (weekOf(game.now()) + 1) * kWeek + kFirstMonday; }

int64_t weeklyPointsOfAlliance(Game& game, int64_t alliance, int64_t weekEnd) {
  const std::string key = kSharedBars[0].name + std::to_string(alliance);
  return game.players.shared("domination")[std::to_string(weekEnd)][key].integer();
}

void fillDominationBars(Game& game, Player& player, int64_t points, DpSource source) {
  if (points <= 0) return;
  keepPeriodsCurrent(game, player);
  const int64_t before = player["daily_dp"].integer(), today = before + points;
  player.set("daily_dp", today);
  Value news = Value::object({{"amount", points}, {"earn_type", int(source)}, {"daily_dp", today}});
  Value& weeks = game.players.shared("domination");
  weeks.erase(std::to_string(endOfWeek(game) - kWeeksKept * kWeek));
  for (const SharedBar& bar : kSharedBars) {
    if (player[bar.memberOf].integer() > 0) {
      player.set(bar.share, player[bar.share].integer() + points);
      const int64_t total = gathered(game, bar, player) + points;
      weeks.entry(player["week_dp_end"].text()).set(groupKey(bar, player), total);
    }
    news.set(std::string(bar.name) + "_qualification_dp", player[bar.share].integer());
    news.set(std::string(bar.name) + "_dp", gathered(game, bar, player));
  }
  player.push({"onDominationPointsAdded", news});

  const Value steps = stepsOf(game.rules, kDailyBar);
  for (const Value& step : steps.items())
    if (before < step["barrier"].integer() && step["barrier"].integer() <= today) award(player, step);
  for (Player* member : game.players.present()) awardSharedBars(game, *member);
}

const Feature domination{.name = "domination",
                         .requests = kRequests,
                         .inform = informOfDomination,
                         .enter = catchUp,
                         .second = watchPeriods};

}  // namespace quennary::server
