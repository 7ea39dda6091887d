#include <algorithm>

#include "server/game/features.h"
#include "server/game/game.h"

namespace quennary::server {
namespace {

void informOfAchievements(Game& game, Player& player, Value& information) {
  Value all = Value::list();
  const auto& done = player["achievements_done"].items();
  for (const Value& row : game.rules["achievements"].rows().items()) {
    const bool collected = std::find(done.begin(), done.end(), row["name"]) != done.end();
    all.push(Value::object(
        {{"name", row["name"]},
         {"order_no", row["order_no"]},
         {"current_value",
          collected ? row["max_value"] : Value(player["achievement_progress"][row["name"].view()].integer())},
         {"max_value", row["max_value"]},
         {"reward_solar", row["reward_solar"]},
         {"reward_unlock_item_id", row["reward_unlock_item_id"]},
         {"reward_collected", collected ? 1 : 0}}));
  }
  information.set("achievement_status", all);
}

}  // namespace

const Feature achievements{.name = "achievements", .requests = {}, .inform = informOfAchievements};

}  // namespace quennary::server
