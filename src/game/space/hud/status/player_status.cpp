#include "game/space/hud/status/player_status.h"

#include <algorithm>

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/offers/deals/bundle_windows.h"
#include "game/offers/deals/discount_windows.h"
#include "game/offers/shop_controller.h"
#include "game/player/base_player.h"
#include "game/progress/missions/heads/mission_heads.h"
#include "game/space/effects/reward_targets.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr std::string_view kOfferIcons[] = {"solar",     "credits", "special_1", "special_2",
                                            "special_3", "vip",     "starterkit"};
constexpr double kSecondKitLastChance = 1382128971000;  // in server time
constexpr Point kHeadArrowTip{60, 12};                  // in the head, which is smaller on phones

/// Most types of discount are named like their icon. For the others the button only bears the shop's sign.
std::string iconOfDiscount(const std::string& type) {
  return type == "solar_special" ? "solar" : type == "item" ? "starterkit" : type;
}

double discountTimeLeft() {
  const DiscountOffer discount = Global::basePlayer->getCurrentDiscount();
  return discount ? double(discount.endTime()) - Global::server->getServerTime() : 0;
}

/// 1 or 2, or 0 when none is on offer.
int offeredStarterKit() {
  const BasePlayer& player = *Global::basePlayer;
  const int level = player.getXPLevel();
  const bool early = level <= 7 || ShopController::get().lastChanceLeft() > 0;
  if (!player.hasStarterPack() && level >= 3 && early) return 1;
  const bool inTime = level <= 24 || Global::server->getServerTime() < kSecondKitLastChance;
  return !player.hasStarterPack2() && level >= 22 && inTime ? 2 : 0;
}

}  // namespace

UIPlayerStatus::UIPlayerStatus() : UIElementGpu("UI_SPACE_STATUS"), currency_(ui->clip("currency")) {
  name = "playerstatus";
  setRewardTarget(RewardKind::credits, getCreditsDisplay());
  setRewardTarget(RewardKind::solar, getSolarDisplay());
  heads_ = std::make_shared<UIMissionHeads>(ui->clip("missions"));
  button("starterkitbutton", [this] { openOffer(); });
  Dispatcher& dispatcher = *Global::dispatcher;
  for (const auto notice : {ReadyEvent::PLAYER_READY, ReadyEvent::CLIENT_READY})
    dispatcher.addEventListener(scope_, notice, [this] { checkDiscount(); });
  for (const auto notice : {DiscountEvent::NEW, DiscountEvent::REMOVED})
    dispatcher.addEventListener(scope_, notice, [this] { checkDiscount(); });
  ShopController::get().packencashed.connect(scope_, [this](const std::string&) { checkDiscount(); });
  checkDiscount();
}

void UIPlayerStatus::checkDiscount() {
  countdown_.reset();
  starterKit_.clear();
  getOfferDisplay()->visible = false;
  if (discountTimeLeft() > 0) {
    showOffer("discount_offer_button.text", iconOfDiscount(Global::basePlayer->getCurrentDiscount().type()));
    Global::engine->clock.every(countdown_, 1s, [this] { showDiscountTime(); });
  } else if (const int kit = offeredStarterKit()) {
    starterKit_ = "starter_kit_" + std::to_string(kit);
    showOffer(kit == 1 ? "starterkit_1.text" : "starterkit_2.text", "starterkit");
  }
}

void UIPlayerStatus::showOffer(std::string_view labelKey, std::string_view icon) {
  const auto offer = getOfferDisplay();
  offer->visible = true;
  offer->text("label")->setText(Global::_ln(labelKey));
  for (const std::string_view part : kOfferIcons) offer->part(part)->visible = part == icon;
}

void UIPlayerStatus::showDiscountTime() {
  const double left = discountTimeLeft();
  getOfferDisplay()->visible = left > 0;
  getOfferDisplay()->text("label")->setText(Utils::timeToCountDown(left));
}

void UIPlayerStatus::openOffer() {
  if (starterKit_.empty() && !Global::basePlayer->getCurrentDiscount()) return checkDiscount();
  if (starterKit_.empty())
    showDiscount(Global::basePlayer->getCurrentDiscount());
  else
    Global::gpuUI->get<UIStarterKit>().show(starterKit_);
}

void UIPlayerStatus::highlight() {
  arrow_.hide();
  const auto head = getHeadContainer(1);
  const Point place = head->toStage(kHeadArrowTip);
  arrow_.show("tutorialarrow.mission_help.text", int(place.x), int(place.y), head,
              TutorialUIArrowGpu::RIGHT_DOWN);
}

}  // namespace quennary
