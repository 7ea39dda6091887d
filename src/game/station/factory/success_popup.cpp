#include "game/station/factory/success_popup.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/station/factory/products.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/banners/honours.h"
#include "game/windows/toolkit/rotators.h"
#include "game/windows/toolkit/star_bursts.h"

namespace quennary {
namespace {

constexpr Point kShowSize{560, 340}, kShownProduct{420, 328};
constexpr float kFloating = 8;  // its lower edge stays out of sight meanwhile

std::string titleBySlot(const ItemType& type) {
  for (const char* kind : {"ship", "weapon", "ammo"})
    if (type.mainCategory == kind) return fmt::format("new_{}_produced.title", kind);
  for (const char* kind : {"booster", "generator", "robot", "nuclear"})
    if (type.sub1Category == kind) return fmt::format("new_{}_produced.title", kind);
  return type.sub2Category == "repair" ? "new_repairkit_produced.title" : "new_item_produced.title";
}

}  // namespace

ProductionSuccessPopup::ProductionSuccessPopup(int itemTypeId, int amount)
    : PopupBase(titleBySlot(Global::basePlayer->getItemType(itemTypeId))),
      itemTypeId_(itemTypeId),
      amountCount_(amount) {
  options.name = "produced";
  loadPopupAssets("productionsuccesspopup");
}

void ProductionSuccessPopup::initPopup() {
  const ItemType& type = Global::basePlayer->getItemType(itemTypeId_);
  content->setLayout(column(12, {}, Align::centre));
  const auto show = content->add(make<LayoutGroup>());
  show->setSize(kShowSize.x, kShowSize.y);
  show->setBackground(stationImage("bg_production_success_bg"));
  const auto middle = show->add(make<Container>(), {.free = true});
  middle->moveTo(kShowSize.x / 2, kShowSize.y / 2);
  middle->setMask(Rect{-kShowSize.x / 2, -kShowSize.y / 2, kShowSize.x, kShowSize.y});
  const auto home = middle->add(make<Container>());
  home->moveTo(-kShowSize.x / 2, -kShowSize.y / 2);
  addScene(*home, Scene::glory, kShowSize)->alpha = 0.4f;
  const auto rays = middle->add(make<SunRotator>(theme::kGold));
  rays->setScale(1.6f);
  rays->alpha = 0.5f;

  const auto holder = middle->add(make<Container>());
  const auto picture = holder->add(make<ItemPicture>(ItemPicture::PEDESTAL, itemTypeId_));
  picture->setSize(kShownProduct.x, kShownProduct.y);
  picture->moveTo(-kShownProduct.x / 2, kShowSize.y / 2 + kFloating - kShownProduct.y);
  FrameClock& motion = Global::engine->motion;
  motion.tween(whileOpen_, holder, 0.6).from("scale", 0.1).from("alpha", 0).delay(0.15).ease(Ease::backOut);
  motion.tween(whileOpen_, holder, 1.8).to("y", -kFloating).ease(Ease::quadInOut).yoyo();
  const auto stars = middle->add(make<StarBurst2Gpu>());
  stars->setScale(2);
  double delay = 0.3;
  for (const Point place : {Point{0, 0}, {-85, -30}, {85, -20}}) {
    motion.after(whileOpen_, delay, [=] { stars->fire(place.x, place.y, 30, 0, 3); });
    delay += 0.3;
  }

  const auto corners = show->add(make<LayoutGroup>(), {.left = 12, .top = 12, .right = 16, .bottom = 10});
  addClassIcons(*corners, type);
  TextStyle large = theme::heading(40, theme::kGold);
  large.capitals = false;
  corners->add(theme::label(countText(amountCount_), large), {.right = 0, .bottom = 0});
  content->add(fittedLabel(Global::_ln(type.name + ".name"), kShowSize.x,
                           theme::heading(30, theme::kText, Align::centre)));
  mainButton(content->add(stationButton("ok", "success_ok_button.name", theme::Role::main, 260, 60)),
             [this] { hide(); });
}

}  // namespace quennary
