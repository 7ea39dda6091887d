#include <fmt/format.h>

#include "rules/slots.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"

namespace quennary::server {
namespace {

// Each permanent slot has its own price.
bool buy(Call& call, const char* facility) {
  const std::string key = fmt::format("extra_{}_slots", facility);
  const int64_t next = call.player[key].integer() + 1;
  const std::string price = fmt::format("extra_{}_slot_{}", facility, next);
  if (next > slot::kMostBought || !canPay(call.game, call.player, price)) return false;
  pay(call.game, call.player, price);
  call.player.set(key, next);
  call.reply(Value::object({{key, next}}));
  return true;
}

constexpr Request kSlotRequests[] = {
    {.name = "buyExtraMiningBotSlot",
     .run = [](Call& call) { return buy(call, "miningbot"); },
     .answer = "onExtraMiningBotSlotBought"},
    {.name = "buyExtraProductionSlot",
     .run = [](Call& call) { return buy(call, "production"); },
     .answer = "onExtraProductionSlotBought"},
    {.name = "buyExtraRefiningSlot",
     .run = [](Call& call) { return buy(call, "refining"); },
     .answer = "onExtraRefiningSlotBought"},
    {.name = "buyExtraTransferSlot",
     .run = [](Call& call) { return buy(call, "transfer"); },
     .answer = "onExtraTransferSlotBought"},
};

}  // namespace

const Feature slots{.name = "slots", .requests = kSlotRequests};

}  // namespace quennary::server
