#include "game/offers/purchase.h"

#include "game/core/events.h"
#include "game/core/global.h"
#include "game/offers/shop_controller.h"

namespace quennary {
namespace {

constexpr std::string_view kPreparing = "preparing_payment", kConfirming = "wait_for_payment_complete";

}  // namespace

void Purchase::begin(const std::string& pack, Duration delay) {
  ShopController& shop = ShopController::get();
  if (!status_.empty() || !ShopController::requireBilling()) return;
  const auto follow = [this, &pack](Notice<BillingEvent> notice, std::string_view next) {
    Global::dispatcher->addEventListener(waiting_, notice, [this, pack, next](const BillingEvent& payment) {
      // A store doesn't always name the pack.
      if (payment.pack.empty() || payment.pack == pack) setStatus(next);
    });
  };
  follow(BillingEvent::SUCCESS, kConfirming);
  follow(BillingEvent::CANCELED, {});
  shop.packencashed.connect(waiting_, [this, pack](const std::string& credited) {
    if (credited == pack) setStatus({});
  });
  setStatus(kPreparing);
  shop.purchaseItem(pack, delay);
}

bool Purchase::isPaid() const { return status_ == kConfirming; }

void Purchase::setStatus(std::string_view status) {
  status_ = status;
  if (status_.empty()) waiting_.reset();
  progress();
}

}  // namespace quennary
