#include "game/services/analytics/purchase_reports.h"

#include <cmath>

#include "game/account/account_authentication.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/money_events.h"
#include "game/player/shop.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/analytics_events.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/services/analytics/mix_panel_helper.h"
#include "game/services/analytics/simplest_tracker.h"
#include "game/services/billing/billing_service.h"
#include "game/services/device_words.h"
#include "game/services/platform/apps_flyer_manager.h"
#include "game/services/surroundings.h"
#include "platform/device.h"

namespace quennary {
namespace {

struct Payment {
  std::string pack, currency;
  double price = 0;
  bool estimated = false;  ///< the store had no price, so it is that of the pack's record
};

void reportRevenue(const Payment& paid, const Value& exchanged) {
  const double dollars = exchanged["price"].real();
  const std::string currency = dollars > 0 ? exchanged["currency"].text("USD") : paid.currency;
  Value record = AmplitudeTracker::CreateEventData(AmplitudeTracker::EVENT_STORE_PURCHASED);
  AmplitudeTracker::AddEventData(record, AmplitudeTracker::KEY_REVENUE_PRODUCT_ID, paid.pack);
  AmplitudeTracker::AddEventData(record, AmplitudeTracker::KEY_REVENUE_REVENUE,
                                 Value(dollars > 0 ? dollars : paid.price).text());
  AmplitudeTracker::AddEventPropData(record, "currency_code", currency);
  for (const char* key : {"exchangerate", "exchangeratedate"})
    if (!exchanged[key].text().empty())
      AmplitudeTracker::AddEventPropData(record, key, exchanged[key].text());
  if (paid.estimated) AmplitudeTracker::AddEventPropData(record, "inaccurate_revenue_data", "true");
  AmplitudeTracker::AddPlayerData(record);
  if (const std::string property = AmplitudeTracker::packProperty(paid.pack); !property.empty())
    AmplitudeTracker::AddUserData(record, property, "true");
  AmplitudeTracker::SendTrackingEvent(record);
  TransactionAnalyticsEvent::instance().track(
      AnalyticsParams::packPurchase(paid.pack, std::llround(dollars * 100), currency));
}

void reportSolar(const BalanceChangeEvent& change) {
  const char* const action = change.difference < 0 ? "removeSolar" : "addSolar";
  Global::tracker->sendEvent("Solar", action, "Solar", std::to_string(std::abs(change.difference)));
}

void reportCredits(const BalanceChangeEvent& change) {
  if (change.difference >= 0) return;
  Global::tracker->sendEvent("ZiduvIvari", "removeZiduvIvari", "ZiduvIvari",
                             std::to_string(-change.difference));
}

void reportKeys(const MissingKeysEvent& bought) {
  for (const ShopOffer* offer : bought.offers) {
    const ItemType& key = offer->itemType();
    TransactionAnalyticsEvent::instance().track(
        AnalyticsParams::itemPurchase({key.id, key.name, key.mainCategory}, offer->getPrice(),
                                      offer->isPremium(), "A player buys missing keys"));
  }
  AmplitudeTracker::send(AmplitudeTracker::EVENT_SHOP_PURCHASED, "deficiency_purchase_01");
}

}  // namespace

void reportSpending(Scope& scope) {
  Global::dispatcher->addEventListener(scope, BalanceChangeEvent::SOLAR, reportSolar);
  Global::dispatcher->addEventListener(scope, BalanceChangeEvent::CREDITS, reportCredits);
  Global::dispatcher->addEventListener(scope, MissingKeysEvent::BOUGHT, reportKeys);
}

void reportBoughtPack(Scope& scope, const IBillingService& billing, const std::string& pack) {
  const Value& record = Global::basePlayer->getPack(pack);
  const double listPrice = record["price"].real();
  Payment paid{pack, billing.getPackLocalCurrencyCode(pack), billing.getPackLocalPrice(pack),
               !billing.getPackInfo(pack)};
  if (paid.estimated || DeviceWords::isAndroid()) {
    paid.currency = Surroundings::loginData()["currency"].text("USD");
    paid.price = paid.currency == "EUR" ? record["price_euro"].real() : listPrice;
  }
  Global::getMetrics()->trackBusinessEvent("Buy:" + pack, "USD", listPrice);
  const char* const store = DeviceWords::isIOS() ? "appstore-in-app" : "playstore-in-app";
  const char* const paymentType = Device::current().touch ? store : "vandrecht";
  Global::getMetrics()->trackVirtualCurrencyPurchase(1, pack, paymentType, listPrice, "USD", listPrice,
                                                     "EUR");
  MixPanelHelper::trackPayment(listPrice);
  AppsFlyerManager::sendPurchaseEvent(paid.price, paid.currency, pack);
  if (paid.currency == "USD") return reportRevenue(paid, Value::object({{"price", paid.price}}));
  Global::account->site.requestExchange2usd(scope, paid.currency, Value(paid.price).text(),
                                            [paid](const Value& exchanged) {
                                              if (!exchanged.empty()) reportRevenue(paid, exchanged);
                                            });
}

}  // namespace quennary
