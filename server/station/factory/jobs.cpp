#include "server/station/factory/jobs.h"

#include "base/words.h"
#include "rules/factory.h"
#include "server/game/game.h"
#include "server/players/wallet.h"
#include "server/space/cargo/cargo.h"
#include "server/station/frame/goods.h"

namespace quennary::server {

Value jobOf(const Call& call, const ProcessKind& kind) {
  return kind.find(call.player, "slot_id", call.number(0));
}

std::string priceName(const Rules& rules, std::string_view stem, int64_t item) {
  return std::string(stem) + lowerCase(rules["items"][item]["name"].view());
}

bool speedUpJob(Call& call, const ProcessKind& kind) {
  Value faster = kind.speedUp(call.game, call.player, jobOf(call, kind));
  if (faster.isNone()) return false;
  faster.set("slot_id", call.number(0));
  call.reply(faster);
  return true;
}

bool increaseResult(Call& call, Value job, std::string_view counter, std::string_view price) {
  const int bought = job[counter].number();
  const int64_t amount = job["result_amount"].integer(), more = increasedAmount(amount);
  const int64_t most = storageSize(call.game, call.player, job["result_item_type_id"].integer());
  if (job["end_time"].integer() <= call.game.now() || more == amount || more > most) return false;
  if (!takeSolar(call.player, call.game.rules.price(price) * increaseFactor(bought))) return false;
  job.set(counter, bought + 1);
  job.set("result_amount", more);
  return true;
}

bool collectResult(Call& call, const ProcessKind& kind, const Value& job) {
  const int64_t item = job["result_item_type_id"].integer(), amount = job["result_amount"].integer();
  if (job.isNone() || storageRoom(call.game, call.player, item) < amount) return false;
  if (!kind.collect(call.game, call.player, job)) return false;
  giveGoods(call.game, call.player, item, amount);
  call.reply(Value::object({{"slot_id", job["slot_id"]}}));
  return true;
}

}  // namespace quennary::server
