#include "server/game/features.h"
#include "server/game/game.h"

namespace quennary::server {
namespace {

Value dominationSteps(const Rules& rules, int kind) {
  Value steps = Value::list();
  for (const Value& row : rules["domination_rewards"].rows().items())
    if (row["dp_type"].integer() == kind) steps.push(row);
  return steps;
}

Value dominationBar(const Game& game, const Player& player, int kind, const std::string& prefix,
                    int64_t days) {
  const Value steps = dominationSteps(game.rules, kind);
  constexpr int64_t kDay = 86'400'000;
  // Days end at midnight, weeks on Sundays.
  const int64_t end = (game.now() / (kDay * days) + 1) * kDay * days;
  return Value::object({{prefix + "_dp", player[prefix + "_dp"].integer()},
                        {prefix + "_endtime", end},
                        {"max_bar", steps.at(steps.size() - 1)["barrier"]},
                        {"rewards", steps},
                        {"text", ""}});
}

void informOfDomination(Game& game, Player& player, Value& information) {
  Value personal = dominationBar(game, player, 1, "daily", 1);
  for (const char* group : {"alliance", "faction"}) {
    personal.set(std::string(group) + "_qualification_dp", 0);
    personal.set(std::string(group) + "_qualification_max", 100);
    information.set(std::string(group) + "_dp_status",
                    dominationBar(game, player, group[0] == 'a' ? 2 : 3, group, 7));
  }
  information.set("personal_dp_status", personal);
}

bool sendDominationBars(Call& call) {
  Value bars = Value::object();
  informOfDomination(call.game, call.player, bars);
  call.player.push({call.answer, bars});
  return true;
}

constexpr Request kRequests[] = {
    {.name = "getDpStatuses", .run = sendDominationBars, .answer = "onDpStatuses"},
};

}  // namespace

const Feature domination{.name = "domination", .requests = kRequests, .inform = informOfDomination};

}  // namespace quennary::server
