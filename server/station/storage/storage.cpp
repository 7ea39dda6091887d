// Selling from the storage, and opening lock boxes.

#include <fmt/format.h>

#include "rules/prices.h"
#include "server/game/counting.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"
#include "server/progress/levels/levels.h"
#include "server/space/combat/combat.h"
#include "server/station/frame/goods.h"

namespace quennary::server {
namespace {

bool sellItem(Call& call) {
  const int64_t item = call.number(0), amount = call.number(1);
  const Value& type = call.game.rules["items"][item];
  const bool part = type["mainCategory"].view() == "part";
  if (!part && type["sub1Category"].view() != "refined") return false;
  const int64_t price = call.game.rules.price(fmt::format("sell_item_{}", item));
  if (price < 0 || amount < 1 || amount > stockOf(call.player, item)) return false;
  // Prices are rounded up, so selling a batch piece by piece would pay more than it is worth.
  if (!part && amount < std::min<int64_t>(stockOf(call.player, item), kRefinedSaleBatch)) return false;

  giveItems(call.player, item, -amount);
  earnCredits(call.game, call.player, part ? price * amount : refinedSalePrice(price, amount));
  call.reply(Value::object({{"item_type_id", item}, {"amount", amount}}));
  return true;
}

/// The number of one of a box's rewards, from 1, by their chances.
size_t drawReward(Game& game, const Value& box) {
  const std::vector<Value>& chances = box["chances"].items();
  double left = 0;
  for (const Value& chance : chances) left += chance.real();
  for (size_t i = 0; i + 1 < chances.size(); ++i) {
    if (roll(game, chances[i].real() / left)) return i + 1;
    left -= chances[i].real();
  }
  return chances.size();
}

bool unlockLockbox(Call& call) {
  const Value& box = call.game.rules["lockboxes"][call.number(0)];
  if (box.isNone() || !isUnlocked(call.game.rules, call.player, box["item_type_id"].integer())) return false;
  std::vector<std::pair<int64_t, int64_t>> needed{{box["item_type_id"].integer(), 1}};
  const Value& cards = box["requered_cards"];
  for (int i = 1; cards.has(fmt::format("card_{}", i)); ++i)
    needed.emplace_back(cards[fmt::format("card_{}", i)].integer(),
                        cards[fmt::format("card_{}_amount", i)].integer());
  for (const auto& [item, amount] : needed)
    if (stockOf(call.player, item) < amount) return false;

  const std::string reward = fmt::format("item{}_", drawReward(call.game, box));
  const int64_t prize = box[reward + "id"].integer();
  const int won =
      chanceOf(call.game).whole(box[reward + "amount_min"].number(), box[reward + "amount_max"].number());
  for (const auto& [item, amount] : needed) giveItems(call.player, item, -amount);
  // A prize is never lost, so it may overfill its storage.
  giveGoods(call.game, call.player, prize, won);
  call.reply(Value::object(
      {{"lockbox", Value::object({{"item", Value::object({{"id", prize}})}, {"amount", won}})}}));
  count(call.game, call.player, Deed::openBox);
  return true;
}

constexpr Request kStorageRequests[] = {
    {.name = "sellItem",
     .run = sellItem,
     .answer = "onItemSold",
     .values = 2,
     .where = Request::Where::station},
    {.name = "unlockLockbox", .run = unlockLockbox, .answer = "onLockboxUnlocked", .values = 1},
};

}  // namespace

const Feature storage{.name = "storage", .requests = kStorageRequests};

}  // namespace quennary::server
