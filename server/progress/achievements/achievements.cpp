#include "server/progress/achievements/achievements.h"

#include <algorithm>

#include "rules/achievements.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"
#include "server/progress/counters.h"

// A player's record holds "achievement_progress" by name, and the lists "achievements_done" (collected) and
// "goals_granted".
namespace quennary::server {
namespace {

constexpr const char* kCurrentGoal = "current_achievement_1";

bool isListed(const Player& player, std::string_view list, std::string_view name) {
  return std::ranges::any_of(player[list].items(), [&](const Value& entry) { return entry.view() == name; });
}

/// False if the name is in the list already.
bool addOnce(Player& player, std::string_view list, std::string_view name) {
  if (isListed(player, list, name)) return false;
  player.entry(list).push(name);
  return true;
}

int64_t progressOf(const Player& player, const Value& row) {
  const std::string_view name = row["name"].view();
  return (isListed(player, "achievements_done", name) ? row["max_value"]
                                                      : player["achievement_progress"][name])
      .integer();
}

/// The first three chains of the tutorial follow each other; the others wait until something starts them.
std::string_view goalAfter(const Game& game, const Player& player, std::string_view name) {
  const Value& done = game.rules["goals"][name];
  const std::string_view chain = done["chain"].view();
  for (const Value& next : game.rules["goals"].rows().items()) {
    if (next["order"].integer() != done["order"].integer() + 1) continue;
    if (chain == "spare" || (next["chain"].view() != chain && chain != "basic" && chain != "money")) break;
    const std::string_view nextName = next["name"].view();
    return hasAchieved(game, player, nextName) ? goalAfter(game, player, nextName) : nextName;
  }
  return {};
}

void setProgress(Game& game, Player& player, const Value& row, int64_t wanted, bool skipped = false) {
  const std::string_view name = row["name"].view();
  const int64_t most = row["max_value"].integer(), progress = std::min(wanted, most);
  if (progress <= progressOf(player, row)) return;
  player.entry("achievement_progress").set(row["name"].text(), progress);
  player.push({"onUpdateAchievementStatus",
               Value::object({{"name", name}, {"progress", progress}, {"skipped", skipped}})});
  if (progress < most) return;
  if (player[kCurrentGoal].view() == name) setGoal(game, player, goalAfter(game, player, name));
}

void grant(Game& game, Player& player, const Value& grants) {
  if (const int64_t points = grants["xp"].integer()) giveExperience(game, player, points);
  for (const Currency currency : {Currency::credits, Currency::solar})
    if (const int64_t amount = grants[balanceKey(currency)].integer()) giveMoney(player, currency, amount);
  for (const auto& [item, amount] : grants["items"].entries())
    giveItems(player, Value(item.view()).integer(), amount.integer());
  if (const int64_t tickets = grants["tickets"].integer()) giveTickets(player, tickets);
}

void countForAchievements(Game& game, const DeedDone& deed) {
  for (const Value& row : game.rules["achievements"].rows().items()) {
    if (row["counts"].view() != deed.name()) continue;
    setProgress(game, deed.player, row, progressAfter(row, progressOf(deed.player, row), deed));
  }
}

Value statusOf(const Game& game, const Player& player) {
  Value all = Value::list();
  for (const Value& row : game.rules["achievements"].rows().items()) {
    Value status =
        Value::object({{"current_value", progressOf(player, row)},
                       {"reward_collected", int(isListed(player, "achievements_done", row["name"].view()))}});
    for (const char* same : {"name", "order_no", "max_value", "reward_solar", "reward_unlock_item_id"})
      status.set(same, row[same]);
    all.push(status);
  }
  return all;
}

void informOfAchievements(Game& game, Player& player, Value& information) {
  information.set("achievement_status", statusOf(game, player));
}

bool sendStatus(Call& call) {
  call.reply(Value::object({{"achievements", statusOf(call.game, call.player)}}));
  return true;
}

bool collectReward(Call& call) {
  const std::string name = call.text(0);
  const Value about = Value::object({{"achievement", name}});
  if (!hasAchieved(call.game, call.player, name) || !addOnce(call.player, "achievements_done", name))
    return call.refuse(about);
  if (const int64_t solar = call.game.rules["achievements"][name]["reward_solar"].integer())
    giveMoney(call.player, Currency::solar, solar);
  call.reply(about);
  return true;
}

/// Of the tutorial only the current goal, and only one that the client completes. Two more may be given up.
bool isSkippable(const Game& game, const Player& player, std::string_view goal) {
  return player[kCurrentGoal].view() == goal &&
         (game.rules["goals"][goal]["completed_by"].view() == "client" ||
          goal == "tutorial_fightgroup_tutorial" || goal == "tutorial_use_jumpgate");
}

/// A goal of the tutorial costs nothing and anything else solar, whatever the client claims.
bool skip(Call& call) {
  Player& player = call.player;
  const std::string name = call.text(0);
  const Value& row = call.game.rules["achievements"][name];
  Value about = Value::object({{"achievement", name}});
  if (row.isNone() || hasAchieved(call.game, player, name)) return call.refuse(about);
  const bool allowed = isTutorialGoal(name) ? isSkippable(call.game, player, name)
                                            : call.number(1) == 0 && takeSolar(player, kAchievementSkipCost);
  if (!allowed) return call.refuse(about);
  about.set("solar", player["solar"].integer());
  call.reply(about);
  setProgress(call.game, player, row, row["max_value"].integer(), true);
  return true;
}

bool display(Call& call) {
  if (!call.game.rules["achievements"].has(call.text(0))) return false;
  call.player.push({"onSetDisplayAchievement", Value::object({{"name", call.text(0)}})});
  return true;
}

Value advanceByCommand(CommandCall& call) {
  if (!call.game.rules["achievements"].has(call.word(2).view()))
    throw std::runtime_error("no such achievement");
  advanceAchievement(call.game, call.player(1), call.word(2).view(), call.word(3).integer(INT32_MAX));
  return {};
}

constexpr Request kRequests[] = {
    {.name = "requestAchievementStatus", .run = sendStatus, .answer = "onAchievementStatus"},
    {.name = "collectAchievementReward",
     .run = collectReward,
     .answer = "onAchievementRewardCollected",
     .values = 1},
    {.name = "skipAchievement", .run = skip, .answer = "onSkipAchievement", .values = 2},
    {.name = "setDisplayAchievement", .run = display, .values = 1},
};
constexpr Listener kListeners[] = {listen<countForAchievements>()};
constexpr Command kCommands[] = {
    {"achieve", advanceByCommand, "PLAYER NAME [AMOUNT]",
     "advances an achievement or a goal, or completes it"},
};

}  // namespace

bool hasAchieved(const Game& game, const Player& player, std::string_view name) {
  const Value& row = game.rules["achievements"][name];
  return !row.isNone() && progressOf(player, row) >= row["max_value"].integer();
}

bool hasBegun(const Game& game, const Player& player, std::string_view goal) {
  return isListed(player, "goals_granted", goal) || hasAchieved(game, player, goal);
}

void advanceAchievement(Game& game, Player& player, std::string_view name, int64_t amount) {
  const Value& row = game.rules["achievements"][name];
  if (!row.isNone()) setProgress(game, player, row, progressOf(player, row) + amount);
}

void setGoal(Game& game, Player& player, std::string_view name) {
  player.set(kCurrentGoal, name);
  if (!name.empty() && addOnce(player, "goals_granted", name))
    grant(game, player, game.rules["goals"][name]["grants"]);
  game.announce(GoalBegins{player, name});
  player.push({"onSetAchievementGoal",
               Value::object({{"name", name.empty() ? "empty" : name},
                              {"number", 1},
                              {"progress", progressOf(player, game.rules["achievements"][name])}})});
}

const Feature achievements{.name = "achievements",
                           .requests = kRequests,
                           .inform = informOfAchievements,
                           .listeners = kListeners,
                           .commands = kCommands};

}  // namespace quennary::server
