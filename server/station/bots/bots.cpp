#include <fmt/format.h>

#include <stdexcept>

#include "rules/mining_bots.h"
#include "rules/slots.h"
#include "server/game/counting.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"
#include "server/space/combat/combat.h"
#include "server/station/factory/jobs.h"

// Mining bots fetch material, money or key cards. Now and then one comes back damaged, with the last part of
// its work still to do once it is repaired.
namespace quennary::server {
namespace {

constexpr double kBotDamageChance = 0.05;
constexpr int64_t kBotWorkAfterDamage = 5 * 60'000;

void botReturned(Game& game, Player& player, Value bot);
bool isDamaged(const Value& bot) { return bot["damaged"].flag(); }
const ProcessKind kBots(
    {.list = "miningbot_processes", .ended = botReturned, .collected = true, .halted = isDamaged});

void damageBot(Game& game, Player& player, Value bot) {
  bot.set("damaged", 1);
  bot.set("damaged_time", game.now());
  kBots.prolong(bot, game.now() + kBotWorkAfterDamage);
  player.push({"onMiningBotDamaged", Value::object({{"slot_id", bot["slot_id"]},
                                                    {"end_time", bot["end_time"]},
                                                    {"damaged_time", bot["damaged_time"]}})});
}

void botReturned(Game& game, Player& player, Value bot) {
  if (!bot["repaired"].flag() && roll(game, kBotDamageChance)) return damageBot(game, player, bot);
  player.push({"onMiningBotProcessFinished", Value::object({{"slot_id", bot["slot_id"]}})});
}

/// A bot that looks for key cards finds one of any kind.
int64_t loadOf(Game& game, const Value& blueprint) {
  const int64_t item = blueprint["result_item_type_id"].integer();
  if (game.rules["items"][item]["mainCategory"].view() != "keycard") return item;
  std::vector<int64_t> cards;
  for (const Value& type : game.rules["items"].rows().items())
    if (type["mainCategory"].view() == "keycard") cards.push_back(type["id"].integer());
  return cards[size_t(chanceOf(game).whole(0, int(cards.size()) - 1))];
}

bool sendMiningBot(Call& call) {
  Player& player = call.player;
  const int64_t slotId = call.number(0);
  const Value& blueprint = call.game.rules["miningbots"][call.number(1)];
  if (blueprint.isNone() || player["xp_level"].integer() < call.game.rules.price("quest_bot_unlock"))
    return false;
  if (slotId < 1 || slotId > slot::kBase + player["extra_miningbot_slots"].integer()) return false;
  if (!jobOf(call, kBots).isNone() || !kBots.find(player, "bot_blueprint_id", blueprint["id"]).isNone())
    return false;

  const int64_t level = player["item_levels"][blueprint["robot_type_id"].text()].integer();
  const int64_t load = loadOf(call.game, blueprint);
  const Value bot = Value::object({{"slot_id", slotId},
                                   {"bot_blueprint_id", blueprint["id"]},
                                   {"item_type_id", load},
                                   {"result_item_type_id", load},
                                   {"result_amount", blueprint[fmt::format("capacity_level_{}", level)]},
                                   {"capacity_increase", 0},
                                   {"damaged_time", 0}});
  const int64_t seconds = blueprint[fmt::format("time_level_{}", level)].integer();
  call.reply(Value::object({{"process", kBots.start(call.game, player, bot, seconds * 1000)}}));
  count(call.game, player, Deed::sendBot);
  return true;
}

bool speedUpBot(Call& call) {
  return jobOf(call, kBots)["speedup_times"].number() < kMostBotSpeedUps && speedUpJob(call, kBots);
}

bool increaseCapacity(Call& call) {
  const Value bot = jobOf(call, kBots);
  const int64_t load = bot["result_item_type_id"].integer();
  const Value& type = call.game.rules["items"][load];
  if (isDamaged(bot) || !mayIncreaseCapacity(bot["capacity_increase"].number(), type["mainCategory"].view(),
                                             type["name"].view()))
    return false;
  if (!increaseResult(call, bot, "capacity_increase", priceName(call.game.rules, "increase_yield_", load)))
    return false;
  call.reply(Value::object({{"slot_id", bot["slot_id"]},
                            {"capacity_increase", bot["capacity_increase"]},
                            {"result_amount", bot["result_amount"]}}));
  return true;
}

bool repairBot(Call& call) {
  Value bot = jobOf(call, kBots);
  const Rules& rules = call.game.rules;
  const int64_t type = rules["miningbots"][bot["bot_blueprint_id"].integer()]["robot_type_id"].integer();
  const std::string price = "repair_" + rules["items"][type]["name"].text();
  if (!isDamaged(bot) || !canPay(call.game, call.player, price)) return false;
  pay(call.game, call.player, price);
  kBots.prolong(bot, call.game.now() + bot["end_time"].integer() - bot["damaged_time"].integer());
  bot.set("damaged", 0);
  bot.set("damaged_time", 0);
  bot.set("repaired", 1);
  call.reply(Value::object({{"slot_id", bot["slot_id"]}, {"end_time", bot["end_time"]}}));
  return true;
}

bool collectBot(Call& call) {
  if (!collectResult(call, kBots, jobOf(call, kBots))) return false;
  count(call.game, call.player, Deed::collectBot);
  return true;
}

Value damageBotOnCommand(CommandCall& call) {
  const Value bot = kBots.find(call.player(1), "slot_id", call.word(2).integer());
  if (bot.isNone()) throw std::runtime_error("that slot is free");
  damageBot(call.game, call.player(1), bot);
  return {};
}

constexpr Request kBotRequests[] = {
    inStation("sendMiningBot", "onMiningBotProcessStarted", 2, sendMiningBot),
    inStation("turboMiningBotProcess", "onMiningBotProcessSpeededUp", 1, speedUpBot),
    inStation("increaseCapacity", "onCapacityIncreased", 1, increaseCapacity),
    inStation("repairMiningBot", "onMiningBotRepaired", 1, repairBot),
    inStation("collectMiningBot", "onMiningBotProcessCollected", 1, collectBot),
};

constexpr Command kBotCommands[] = {
    {.name = "damage-bot",
     .run = damageBotOnCommand,
     .usage = "PLAYER SLOT",
     .about = "lets the mining bot of that slot come back damaged now"},
};

}  // namespace

const Feature miningBots{.name = "miningBots", .requests = kBotRequests, .commands = kBotCommands};

}  // namespace quennary::server
