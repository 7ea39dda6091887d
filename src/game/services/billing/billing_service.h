#pragma once

#include <optional>
#include <string>

namespace quennary {

/// What a pack costs, ready for a label.
struct PackInfo {
  std::string price;
  std::string portal = {};  ///< "zarnessa", "brisoldecoins" or "vk" when the price is in that portal's coins
};

/// Sells the packs that cost real money: `PlatformServices::get().billing`. A shop calls `purchaseItem` and
/// listens: BillingEvent::SUCCESS says that the pack was paid, CANCELED that it was not, and the server's
/// "onPackEncashed" that the pack has arrived. The reports of a bought pack are sent here, not by the shop.
class IBillingService {
 public:
  virtual ~IBillingService() = default;

  virtual void purchaseItem(const std::string& pack) = 0;
  /// Without one, shops show the dollar price of the pack's record.
  virtual std::optional<PackInfo> getPackInfo(const std::string& pack) const = 0;
  virtual double getPackLocalPrice(const std::string& pack) const = 0;
  virtual std::string getPackLocalCurrencyCode(const std::string& pack) const = 0;
  /// At each login.
  virtual void init() = 0;
  /// The page takes the payment, and SUCCESS never comes.
  virtual bool isWeb() const { return false; }
};

}  // namespace quennary
