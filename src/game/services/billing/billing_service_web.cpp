#include "game/services/billing/billing_service_web.h"

#include "game/account/account_authentication.h"
#include "game/assets/language/localization.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/services/surroundings.h"
#include "platform/page.h"

namespace quennary {
namespace {

/// Portals with coins of their own. A pack's record has the price in them as "COINS_price".
constexpr std::pair<std::string_view, const char*> kPortalCoins[] = {
    {"brisolde", "brisoldecoins"}, {"zarnessa", "zarnessa"}, {"vk", "vk"}};

}  // namespace

BillingServiceWeb::BillingServiceWeb(AccountAuthentication& account) : account_(account) {
  Page::offer(scope_, "paymentCancelled", [](const Value& pack) {
    Global::dispatcher->dispatch(BillingEvent::CANCELED, {pack.text()});
    return Value();
  });
}

std::optional<PackInfo> BillingServiceWeb::getPackInfo(const std::string& pack) const {
  return priceInRecord(account_, pack);
}

std::optional<PackInfo> BillingServiceWeb::priceInRecord(const AccountAuthentication& account,
                                                         const std::string& pack) {
  const Value& record = Global::basePlayer->getPack(pack);
  if (record.isNone()) return PackInfo{"--"};
  const std::string provider = account.getInstallProvider();
  for (const auto& [portal, coins] : kPortalCoins)
    if (provider == portal)
      return PackInfo{Utils::numberFormat(record[std::string(coins) + "_price"].real()), coins};
  if (provider == "tunmarch") return std::nullopt;
  if (account.userloginData()["currency"].view() == "EUR") return PackInfo{record["price_euro"].text() + "€"};
  return PackInfo{"$" + record["price"].text()};
}

double BillingServiceWeb::getPackLocalPrice(const std::string& pack) const {
  return Global::basePlayer->getPack(pack)[getPackLocalCurrencyCode(pack) == "EUR" ? "price_euro" : "price"]
      .real();
}

std::string BillingServiceWeb::getPackLocalCurrencyCode(const std::string&) const {
  return account_.userloginData()["currency"].text();
}

void BillingServiceWeb::purchaseItem(const std::string& pack) {
  Page::call("leaveFullScreen", {});
  if (Page::parameter("environment") != "facebook") {
    Page::call("callJSEvent", Value::list({"payment", Surroundings::coreId(), pack}));
    return;
  }
  account_.calls.loadFacebookPaymentParams(
      scope_, Surroundings::coreId(), account_.userloginData()["server_id"].text(), pack,
      Global::localization->language(), [pack](const ServiceAnswer& answer) {
        if (!answer.data.has("product")) return Global::dispatcher->dispatch(BillingEvent::CANCELED, {pack});
        Page::call("callFacebookPayment",
                   Value::list({answer.data["product"], answer.data["confirmation_url"]}));
      });
}

}  // namespace quennary
