#include "game/station/shop/shop_item_ui.h"

#include "controls/theme.h"
#include "display/image.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/progress/levels/level_up_rewards.h"
#include "game/station/frame/purchases.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/ship_stars.h"

namespace quennary {

int missingUnlockLevel(int itemTypeId) {
  const int level = Global::basePlayer->part<LevelUpRewards>().getUnlockLevel(itemTypeId);
  return Global::basePlayer->getXPLevel() < level ? level : 0;
}

TextStyle amountStyle(float size, Rgb color, Align align) {
  TextStyle style = theme::heading(size, color, align);
  style.capitals = false;
  return style;
}

PriceTag::PriceTag(const ShopOffer& offer) : LayoutGroup(row(18, {}, Vertical::middle)) {
  name = "price";
  touchable = false;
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

UnlockOverlay::UnlockOverlay(int level) {
  constexpr Point kPlate{240, 156};
  name = "lock";
  touchable = false;
  setSize(kPlate.x, kPlate.y);
  setBackground(stationImage("sItem_lockedbg"));
  const auto line = [&](const std::string& text, const TextStyle& style, float top) {
    add(fittedLabel(text, kPlate.x - 16, style), {.top = top, .across = 0});
  };
  const TextStyle small = theme::text(20, theme::kAccent, Align::centre);
  line(Global::_ln("reach_level_to_unlock.text") + " " + std::to_string(level), small, 46);
  line(std::to_string(level), theme::heading(46, theme::kText, Align::centre), 66);
  line(Global::_ln("UI_STATION_MAINSLIDE.levellabel2"), small, 122);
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
    addShipIcons();
  else
    addStars();
  if (const int level = missingUnlockLevel(type.id)) {
    picture->alpha = 0.45f;
    add(make<UnlockOverlay>(level), {.top = 60, .across = 0});
  }
}

void ShopItemUI::addAmount() {
  const bool robot = shopItem.itemType().sub1Category == "robot";
  if (!robot && shopItem.amount() <= 1) return;
  add(fittedLabel(
          robot ? Global::_ln("robot_battery_time_with_hours.text") : "x" + std::to_string(shopItem.amount()),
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

void ShopItemUI::addShipIcons() {
  constexpr std::string_view kSizes[] = {"assault", "battle", "capital"};
  constexpr const char* kRoles[] = {"sItem_huntericon", "sItem_tankicon", "sItem_supporticon",
                                    "sItem_fightericon"};
  const auto icons = add(make<LayoutGroup>(column(10, {}, Align::centre)), {.left = 16, .top = 18});
  if (const auto* const size = std::ranges::find(kSizes, shopItem.sub1Category()); size != std::end(kSizes))
    icons->add(stationImage("sItem_battleclass" + std::to_string(size - kSizes + 1)));
  const auto ship = Global::basePlayer->part<StationData>().getShipStatsByType(shopItem.itemType().id);
  if (ship && size_t(ship.getClassType()) < std::size(kRoles))
    icons->add(stationImage(kRoles[ship.getClassType()]));
}

}  // namespace quennary
