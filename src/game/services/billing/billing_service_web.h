#pragma once

#include "base/scope.h"
#include "game/services/billing/billing_service.h"

namespace quennary {

class AccountAuthentication;

/// Billing in the browser. Prices are those of the packs' records, in the coins of the portal that brought
/// the player or in the account's currency. The page takes the payment, and the game server credits the pack
/// by itself; the page calls "paymentCancelled" with the pack when the player thinks better of it.
class BillingServiceWeb final : public IBillingService {
 public:
  explicit BillingServiceWeb(AccountAuthentication& account);

  void purchaseItem(const std::string& pack) override;
  std::optional<PackInfo> getPackInfo(const std::string& pack) const override;
  double getPackLocalPrice(const std::string& pack) const override;
  std::string getPackLocalCurrencyCode(const std::string& pack) const override;
  void init() override {}
  bool isWeb() const override { return true; }

  /// The price in the account's currency or its portal's coins; none where the portal shows prices itself.
  static std::optional<PackInfo> priceInRecord(const AccountAuthentication& account, const std::string& pack);

 private:
  AccountAuthentication& account_;
  Scope scope_;
};

}  // namespace quennary
