#include "game/offers/shop_controller.h"

#include <algorithm>

#include "game/account/account_authentication.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/platform_services.h"
#include "platform/page.h"

namespace quennary {
namespace {

constexpr std::string_view kActionsWithoutGift[] = {"announcement", "nickchange", "ban", "mute"};

/// Runs the function as soon as the player is in the station or flies.
void whenPlaying(Scope& scope, std::function<void()> function) {
  const GameStartup& state = *Global::gamestate;
  const bool flying = state.isInState(GAMESTATE_SPACE) && Global::basePlayer->isReady;
  if (state.isStateReady() && (flying || state.isInState(GAMESTATE_STATION))) return function();
  Global::basePlayer->clock.after(scope, 300ms, [&scope, function] { whenPlaying(scope, function); });
}

}  // namespace

ShopController::ShopController(BasePlayer& player) : player_(player) {
  Global::server->addExtensionListener(scope_, "onPackEncashed",
                                       [this](const Value& news) { onPackEncashed(news); });
  Global::server->addExtensionListener(scope_, "onServiceAction",
                                       [this](const Value& action) { onServiceAction(action); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { forget(); });
  // Any script of the page can call this, so it never credits anything.
  Page::offer(scope_, "setPaymentStatus", [this](const Value&) {
    onSetPaymentStatus();
    return Value();
  });
}

ShopController& ShopController::get() { return Global::basePlayer->part<ShopController>(); }

bool ShopController::requireBilling() {
  if (PlatformServices::get().billing) return true;
  Global::account->displayError(Global::_ln("shop_only_available_for_android.title"),
                                Global::_ln("shop_only_available_for_android.desc"),
                                Global::_ln("ok_button.text"));
  return false;
}

void ShopController::purchaseItem(const std::string& pack, Duration delay) {
  delivered_ = false;
  player_.clock.after(ordering_, delay, [pack] { PlatformServices::get().billing->purchaseItem(pack); });
}

double ShopController::lastChanceLeft() const {
  return starterKitTimeout ? *starterKitTimeout - Global::server->getServerTime() : 0;
}

void ShopController::onSetPaymentStatus() {
  if (std::exchange(delivered_, false)) return;
  Global::account->hideWindow();
  showWaitForDelivery();
}

void ShopController::showWaitForDelivery() {
  deliveryDialog_ = true;
  Global::account->displayError(Global::_ln("shop.wait_for_delivery.text"),
                                Global::_ln("shop.wait_for_delivery.desc"), Global::_ln("ok_button.text"),
                                [this] { hideWaitForDelivery(); });
}

void ShopController::hideWaitForDelivery() {
  if (std::exchange(deliveryDialog_, false)) Global::account->hideWindow();
}

void ShopController::onPackEncashed(const Value& news) {
  const std::string pack = news["pack_id"].text();
  if (pack.empty()) return;
  if (pack.starts_with("starter_kit_")) player_.setValue(pack + "_bought", 1);
  if (pack == "solar_pack_3_charity") Global::account->setCharityPack();
  delivered_ = !deliveryDialog_;
  hideWaitForDelivery();
  packencashed(pack);
  showEncashe({"packencashed", news});
}

void ShopController::onServiceAction(const Value& action) {
  const std::string type = action["type"].text();
  if (std::ranges::count(kActionsWithoutGift, type) == 0) showEncashe({type, action});
}

void ShopController::showEncashe(Credit credit) {
  queue_.push_back(std::move(credit));
  announceNewest();
}

void ShopController::announceNewest() {
  if (announcing_ || queue_.empty()) return;
  nextCredit_.reset();
  whenPlaying(nextCredit_, [this] {
    const Credit credit = std::move(queue_.back());
    queue_.pop_back();
    announcing_ = true;
    announced(credit);
  });
}

void ShopController::encasheNext() {
  announcing_ = false;
  player_.clock.after(nextCredit_, 300ms, [this] { announceNewest(); });
}

void ShopController::forget() {
  ordering_.reset();
  nextCredit_.reset();
  queue_.clear();
  announcing_ = deliveryDialog_ = delivered_ = false;
}

}  // namespace quennary
