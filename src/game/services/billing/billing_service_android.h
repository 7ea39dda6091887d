#pragma once

#include <map>
#include <set>
#include <string>

#include "game/services/billing/billing_service.h"
#include "game/services/service_kit.h"

namespace quennary {

class ServiceCalls;
struct ServiceAnswer;

/// Billing through a store. A paid purchase stays owned at the store until the account service has confirmed
/// it and the game server was asked to credit it; only then is it consumed. So whatever is interrupted is
/// found in the store's inventory at the next login.
///
/// Kit "store": start {publicKey}, details {ids}, inventory, purchase {id, payload}, consume {id}. Its
/// events: ready, details {items: [{productId, price, micros, currency}]}, inventory and purchased
/// {purchases: [{productId, payload, data, signature}]}, consumed, and detailsFailed, inventoryFailed,
/// purchaseFailed and consumeFailed {itemId, errorId, text, cancelled}.
class BillingServiceAndroid final : public IBillingService {
 public:
  explicit BillingServiceAndroid(ServiceCalls& calls) : calls_(calls) {}

  void purchaseItem(const std::string& pack) override;
  std::optional<PackInfo> getPackInfo(const std::string& pack) const override;
  double getPackLocalPrice(const std::string& pack) const override;
  std::string getPackLocalCurrencyCode(const std::string& pack) const override;
  void init() override;

  static Value allItems();

 private:
  void heard(std::string_view event, const Value& data);
  void onItemDetails(const Value& items);
  void onInventoryLoaded(const Value& purchases);
  void onServerBuyPack(const std::string& purchase, const ServiceAnswer& answer);
  void onPurchaseSuccess(const Value& purchase);
  void endPurchase(const std::string& product, bool paid);

  ServiceCalls& calls_;
  const ServiceKit store_{"store"};
  Value itemDetails_ = Value::object();
  std::set<std::string> asked_, answered_;    // purchases by their data: open, and settled since the login
  std::map<std::string, std::string> packs_;  // that were asked for, by product
  bool started_ = false;
  Scope scope_;
};

}  // namespace quennary
