#include "game/offers/deals/offer_window.h"

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/offers/pack_display.h"
#include "game/offers/shop_controller.h"

namespace quennary {

OfferWindow::OfferWindow(const char* scriptName, const char* art)
    : UIWindow({.name = scriptName, .art = art, .layer = UILayer::popups, .offer = true}) {}

void OfferWindow::sell(const std::string& pack) {
  purchase_.emplace();
  showPrice(*ui->clip("tag"), storePrice(pack));
  // Enter doesn't buy: the window may open by itself while the player is typing.
  button("buy/btn", [this, pack] {
    purchase_->begin(pack);
    purchaseStarted();
  });
  purchase_->progress.connect(whileOpen_, [this] { showProgress(); });
  ShopController::get().packencashed.connect(whileOpen_, [this, pack](const std::string& credited) {
    if (credited == pack) hide();
  });
  showProgress();
}

void OfferWindow::showProgress() {
  const bool buying = !purchase_->status().empty();
  setVisible("progress", buying);
  setVisible("buy", !buying);
}

void OfferWindow::countDownTo(double end) {
  const auto tick = [this, end] {
    const double left = end - Global::server->getServerTime();
    if (left <= 0) return expired();
    setText("expire/time", Utils::timeToCountDown(left));
  };
  Global::engine->clock.every(whileOpen_, 1s, tick);
  tick();
}

}  // namespace quennary
