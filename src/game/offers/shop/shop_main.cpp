#include "game/offers/shop/shop_main.h"

#include "controls/navigator.h"
#include "game/account/account_authentication.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/offers/pack_display.h"
#include "game/offers/shop/shop_tiles.h"
#include "game/offers/shop_controller.h"
#include "game/player/rented_packs.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/simplest_tracker.h"
#include "game/services/platform_services.h"
#include "game/services/surroundings.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/fullscreen_button.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr std::pair<std::string_view, const char*> kScreensOfPages[] = {
    {"cats", ShopPopup::MAIN_SCREEN},
    {"solar", ShopPopup::SOLARS_SCREEN},
    {"bucks", ShopPopup::CREDITS_SCREEN},
    {"special", ShopPopup::SPECIALS_SCREEN},
    {"premium", ShopPopup::VIP_SCREEN}};

}  // namespace

void UIShopMain::show() {
  if (UIFullscreen::isFullscreen() && !Device::current().touch) UIFullscreen::toggleFullscreen();
  if (!ShopController::requireBilling()) return;
  if (const auto shown = PopupManager::getPopupByClass<UIShopMain>())
    shown->setContent("cats");
  else
    PopupManager::open<UIShopMain>();
  Global::tracker->sendScreenview("SOLARSHOP");
  AmplitudeTracker::send(AmplitudeTracker::EVENT_SHOP_OPENED);
}

void UIShopMain::initPopup() {
  ShopPopup::initPopup();
  Global::dispatcher->addEventListener(whileOpen_, RentEvent::UPDATE, [this] { update(); });
}

void UIShopMain::setContent(std::string_view page) {
  for (const auto& [pageName, screen] : kScreensOfPages)
    if (pageName == page && navigator_->activeId() != Name(screen)) navigator_->show(screen);
}

void UIShopMain::update() { navigator_->show(navigator_->activeId()); }

std::string UIShopMain::packFor(const std::string& pack) const {
  const bool charity = pack == "solar_pack_3" && !Device::current().touch &&
                       !Global::account->hasCharityPack() && Surroundings::optionOn("use_charity_pack") &&
                       Global::account->getInstallProvider() != "zarnessa";
  return charity ? "solar_pack_3_charity" : pack;
}

PackInfo UIShopMain::priceOf(const std::string& pack) const { return storePrice(pack); }

Rgb UIShopMain::titleColorOf(std::string_view pack) const {
  if (pack == "vip_pack_3") return kGoldTitle;
  return pack == "vip_pack_2" ? kSilverTitle : kPlainTitle;
}

/// A page shows its own payment form.
bool UIShopMain::isWaiting() const {
  return ShopPopup::isWaiting() && !PlatformServices::get().billing->isWeb();
}

}  // namespace quennary
