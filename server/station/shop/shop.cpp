#include <fmt/format.h>

#include <algorithm>

#include "rules/items.h"
#include "rules/prices.h"
#include "server/game/counting.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"
#include "server/progress/levels/levels.h"
#include "server/space/combat/fight_state.h"
#include "server/station/frame/goods.h"
#include "server/station/frame/hangar_places.h"
#include "server/station/shop/shop.h"

namespace quennary::server {
namespace {

constexpr int64_t kMostAtOnce = 10'000;
constexpr int64_t kMostRobotsAtOnce = 10;  // each is a record of its own

/// For so many of an offer, at the player's level of its item.
int64_t priceFor(const Call& call, const Value& offer, int64_t times) {
  const int level = std::clamp(call.player["item_levels"][offer["item_type_id"].text()].number(), 0, 9);
  const int64_t full = offer[fmt::format("price_level_{}", level)].integer() * times;
  for (const int pack : item::kVipPacks)
    if (hasRented(call.game, call.player, pack)) return vipPrice(full);
  return full;
}

bool buyItem(Call& call) {
  const Value& offer = call.game.rules["shop"][call.number(0)];
  const int64_t times = call.number(1);
  if (offer.isNone() || times < 1 || times > kMostAtOnce) return false;
  const int64_t item = offer["item_type_id"].integer(), amount = offer["amount"].integer() * times;
  const Value& type = call.game.rules["items"][item];
  if (!isUnlocked(call.game.rules, call.player, item)) return false;
  if (type["mainCategory"].view() == "ship" && amount > freeHangarPlaces(call.game.rules, call.player))
    return false;
  if (type["sub1Category"].view() == "robot" && times > kMostRobotsAtOnce) return false;
  const Currency currency = currencyOf(offer["currency"].integer());
  const int64_t price = priceFor(call, offer, times);
  if (call.player[balanceKey(currency)].integer() < price) return false;
  if (stockOf(call.player, item) + amount > INT32_MAX) return false;  // the rest would be paid for and lost

  giveMoney(call.player, currency, -price);
  giveGoods(call.game, call.player, item, amount);
  call.reply(Value::object({{"item_type_id", item}, {"amount", amount}}));
  call.game.announce(ItemBought{call.player, item});
  if (type["mainCategory"].view() == "part") count(call.game, call.player, Deed::getParts, amount);
  return true;
}

constexpr Request kRequests[] = {
    {.name = "buyItemFromShop", .run = buyItem, .answer = "onItemBoughtFromShop", .values = 2},
};

}  // namespace

const Feature shop{.name = "shop", .requests = kRequests};

}  // namespace quennary::server
