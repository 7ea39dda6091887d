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

void informOfStories(Game& game, Player& player, Value& information) {
  Value stories = Value::object();
  for (const Value& name : player["missions"].items()) {
    const Value& row = game.rules["missions"][name.view()];
    const Value& story = game.rules["stories"][row["story"].view()];
    Value mission = Value::object({{"name", row["name"]},
                                   {"sequence_number", row["sequence_number"]},
                                   {"is_tutorial_mission", row["is_tutorial_mission"]},
                                   {"mission_reward", row["mission_reward"]}});
    for (const Value& task : game.rules["tasks"].rows().items())
      if (task["mission"] == name) {
        Value shown = task.clone();
        for (const char* ours : {"mission", "counts", "filter"}) shown.erase(ours);
        shown.set("current_value", player["task_progress"][task["name"].view()].integer());
        mission.set("task_" + task["sequence_number"].text(), shown);
      }
    Value& told = stories.entry("story_" + story["story_id"].text());
    if (told.isNone()) told = story.clone();
    told.set("mission_" + row["sequence_number"].text(), mission);
  }
  information.set("activated_stories", stories);
}

}  // namespace

const Feature achievements{.name = "achievements", .requests = {}, .inform = informOfAchievements};
const Feature stories{.name = "stories", .requests = {}, .inform = informOfStories};

}  // namespace quennary::server
