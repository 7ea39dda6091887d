#include "game/station/shop/shop_item_ui.h"

#include "controls/theme.h"
#include "display/image.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/station/factory/products.h"
#include "game/station/frame/purchases.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/ship_stars.h"

namespace quennary {

PriceTag::PriceTag(const ShopOffer& offer) : LayoutGroup(row(18, {}, Vertical::middle)) {
  name = "price";
  touchable = false;
  Global::basePlayer->part<StationData>().addEventListener(scope_, StationDataEvents::CHANGED,
                                                           [this, offer] { show(offer); });
  show(offer);
}

void PriceTag::show(const ShopOffer& offer) {
  clear();
  const bool solar = offer.currency() != int(Currency::credits);
  if (!hasShopDiscount()) {
    addAmount(solar, offer.getPrice(), 30, theme::kText);
    return;
  }
  const auto full = addAmount(solar, offer.getPrice(), 22, theme::kQuiet);
  const Point size = full->wantedSize();
  const auto strike = full->add(stationImage("sItem_old_price"), {.free = true});
  strike->setSize(size.x - 34, 22);
  strike->moveTo(38, 6);
  addAmount(solar, priceOf(offer).amount, 30, Rentables::PREMIUM_COLOR);
}

std::shared_ptr<LayoutGroup> PriceTag::addAmount(bool priceIsSolar, int64_t amount, float size, Rgb color) {
  const auto group = add(make<LayoutGroup>(row(6, {}, Vertical::middle)));
  group->add(stationImage(priceIsSolar ? "sItem_solar" : "sItem_credits"));
  group->add(theme::label(Utils::numberFormat(double(amount)), theme::heading(size, color)));
  return group;
}

ShopItemUI::ShopItemUI(ShopOffer offer) : shopItem(std::move(offer)) {
  const ItemType& type = shopItem.itemType();
  name = ("item" + std::to_string(type.id)).c_str();
  setSize(kSize.x, kSize.y);
  setBackground(stationImage("sItem_bg"));
  add(stationImage("lock_blur"), {.top = 30, .across = 0})->touchable = false;
  const auto picture = add(make<ItemPicture>(ItemPicture::PEDESTAL, type.id), {.top = 30, .across = 0});
  add(fittedLabel(Global::_ln(type.name + ".name"), kSize.x - 24,
                  theme::heading(26, theme::kText, Align::centre)),
      {.top = 292, .across = 0});
  add(make<PriceTag>(shopItem), {.top = 342, .across = 0});
  addAmount();
  if (type.mainCategory == "ship")
    addClassIcons(*add(make<LayoutGroup>(), {.left = 14, .top = 16, .right = 14, .bottom = 116}), type);
  else
    addStars();
  if (const int level = missingLevel(type.id)) {
    // Over the pedestal: who saves up for a ship wants to see it.
    picture->alpha = 0.8f;
    const auto lock = add(levelLockBadge(level), {.top = 180, .across = 0});
    whenUnlocked(scope_, type.id, [picture, lock] {
      picture->alpha = 1;
      lock->visible = false;
    });
  }
}

void ShopItemUI::addAmount() {
  const bool robot = shopItem.itemType().sub1Category == "robot";
  if (!robot && shopItem.amount() <= 1) return;
  add(fittedLabel(robot ? Global::_ln("robot_battery_time_with_hours.text") : countText(shopItem.amount()),
                  195, amountStyle(robot ? 20 : 30, theme::kGold)),
      {.left = 18, .top = 10});
}

void ShopItemUI::addStars() {
  const std::string category = shopItem.mainCategory();
  if (category != "generator" && category != "robot" && category != "booster" && category != "weapon") return;
  BasePlayer& player = *Global::basePlayer;
  add(starRow(UpgradeStatus(shopItem.itemType().id, player, player.part<StationData>())),
      {.top = 14, .right = 14});
}

}  // namespace quennary
