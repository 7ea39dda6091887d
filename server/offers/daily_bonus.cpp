#include "base/random.h"
#include "server/game/calendar.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/offers/packs.h"
#include "server/players/wallet.h"

namespace quennary::server {
namespace {

constexpr int64_t kDaysOfBonus = 5;

struct BonusLuck {
  Random chance{std::hash<std::string>()(secretBytes(8))};
};

/// The last day has several rows, of which one is drawn.
Value drawReward(Game& game, const Value& rows, int64_t day) {
  std::vector<Value> pool;
  for (const Value& row : rows.items())
    if (row["pack_id"].view().starts_with("reward_day_" + std::to_string(day))) pool.push_back(row);
  return pool.at(size_t(game.part<BonusLuck>().chance.whole(0, int(pool.size()) - 1)));
}

Value giveKeys(Game& game, Player& player, int64_t count) {
  Value kinds = Value::object();
  for (int64_t place = 0; place < count; ++place)
    kinds.set(std::to_string(place), giveKeycard(game, player, game.part<BonusLuck>().chance));
  return kinds;
}

/// The first login of each calendar day (UTC) is rewarded, from the player's second day on. A day without
/// the player in the game starts the cycle again.
void giveDailyBonus(Game& game, Player& player) {
  const int64_t today = dayOf(game.now());
  // The player is new, or the clock was wrong.
  if (player["bonus_date"].integer(today + 1) > today) player.set("bonus_date", today);
  const int64_t last = player["bonus_date"].integer();
  if (last >= today || !player["in_tutorial"].view().empty()) return;
  const bool cameYesterday = last == today - 1 || player["day_left"].integer() == today - 1;
  const int64_t day = cameYesterday ? player["bonus_day"].integer() % kDaysOfBonus + 1 : 1;
  player.set("bonus_date", today);
  player.set("bonus_day", day);

  const Value& rows = game.rules["daily_bonus"].rows();
  const Value reward = drawReward(game, rows, day);
  if (reward["type"].view() == "renting")
    rentPack(game, player, reward["type_parameter"].integer(), reward["amount"].integer());
  else
    giveItems(player, reward["type_parameter"].integer(), reward["amount"].integer());
  Value rewards = Value::object();
  for (const Value& row : rows.items()) rewards.set(std::to_string(rewards.size()), row);
  const Value keys = giveKeys(game, player, reward["keys"].integer());
  player.push({"onLoginAwardPackAwarded", Value::object({{"successful", 1},
                                                         {"reward_day", day},
                                                         {"rewards", rewards},
                                                         {"pack_element", reward},
                                                         {"key_reward", keys}})});
}

/// Whoever plays past midnight has come on that day too.
void noteDay(Game& game, int64_t now) {
  for (Player* player : game.players.present()) player->set("day_left", dayOf(now));
}

}  // namespace

const Feature dailyBonus{.name = "daily bonus", .enter = giveDailyBonus, .second = noteDay};

}  // namespace quennary::server
