/*
 * Works out what a purchase costs, checks it against the player's funds and reports it to the
 * analytics services. reportOrder describes the offer that was asked for, while reportPurchase
 * reads the amount spent from the player's balance changes, so it has to run before another change
 * overwrites them.
 */
#include "game/station/frame/purchases.h"

#include "game/core/global.h"
#include "game/core/settings.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/analytics_events.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/services/analytics/simplest_tracker.h"
#include "game/station/frame/station_data.h"
#include "game/windows/pay/server_request.h"
#include "rules/prices.h"

namespace quennary {

bool StationData::checkPurchase(int64_t price, int currency, bool openNeedDialog) const {
  // Only solar and credits are checked; for any other currency the answer is true.
  if (currency != int(Currency::solar) && currency != int(Currency::credits)) return true;
  const Price cost = currency == int(Currency::solar) ? Price::solar(price) : Price::credits(price);
  // checkFunds is used when the caller wants the dialog; otherwise the shortfall is just compared
  // with 0.
  return openNeedDialog ? checkFunds(cost) : cost.missing() == 0;
}

bool hasShopDiscount() {
  return Global::basePlayer->part<RentController>().anyIsActive(
      {Rentables::VIP1, Rentables::VIP2, Rentables::VIP3});
}

Price priceOf(const ShopOffer& offer, int amount) {
  // Widened before multiplying: 3,000,000 times 1,000 wouldn't fit into 32 bits. The discount is
  // then taken from the total, not from each piece.
  const int64_t full = int64_t(offer.getPrice()) * amount;
  return {currencyOf(offer.currency()), hasShopDiscount() ? vipPrice(full) : full};
}

void reportOrder(const ShopOffer& offer, int amount) {
  const ItemType& item = offer.itemType();
  if (item.mainCategory == "part")
    AmplitudeTracker::send(AmplitudeTracker::EVENT_SHOP_PURCHASED, "deficiency_purchase_02");
  TransactionAnalyticsEvent::instance().track(AnalyticsParams::itemPurchase(
      {item.id, item.name, item.mainCategory, amount}, offer.getPrice(), offer.isPremium()));
}

void reportPurchase(BasePlayer& player, const ItemType& item) {
  // A purchase lowers a balance, so the sign is dropped to get a price.
  const int64_t solar = std::abs(player.getLastSolarDifference()),
                credits = std::abs(player.getLastCreditsDifference());
  // Credits win if both balances changed: 50 solar and 200 credits are reported as 200 in soft
  // currency. If neither changed, the price is 0 and the currency name empty.
  const bool soft = credits != 0;
  const int64_t price = soft ? credits : solar;
  const char* const currency = soft         ? MetricsTracker::SOFT_CURRENCY
                               : solar != 0 ? MetricsTracker::HARD_CURRENCY
                                            : "";
  const std::string storage = Global::settings ? Global::settings->storage : "";
  Global::getMetrics()->trackVirtualGoodsItemPurchase(item.getFullCategory(), item.id, item.name,
                                                      storage + "/videos/station/default/" + item.name, price,
                                                      currency);
  Global::tracker->sendEvent("Shop", soft ? "boughtItemWithZiduvivari" : "boughtItemWithSolar", item.name,
                             "1");
  Global::tracker->sendEvent(soft ? "ZiduvIvari" : "Solar", "spendOnShop", item.name, std::to_string(price));
}

}  // namespace quennary
