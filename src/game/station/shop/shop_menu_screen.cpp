#include "game/station/shop/shop_menu_screen.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/category_tile.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

struct ShopCategory {
  const char *label, *icon, *view;
};
constexpr ShopCategory kShopCategories[] = {
    {"basics", "ammo", ScreenId::SHOP_AMMO},     {"lockbox", "lockbox", ScreenId::SHOP_LIST},
    {"booster", "booster", ScreenId::SHOP_LIST}, {"generator", "generator", ScreenId::SHOP_LIST},
    {"robot", "robot", ScreenId::SHOP_LIST},     {"spaceships", "ship", ScreenId::SHOP_SHIPS},
};
constexpr Point kCategoryTile{290, 230};

/// The ships are advertised by the greatest one on offer, in the colours of the player's faction.
std::shared_ptr<LoaderImage> pictureOf(const ShopCategory& category) {
  const auto offers = Global::basePlayer->part<StationData>().getShopItemsByCategory(category.icon);
  if (!offers.empty() && offers.front().mainCategory() == "ship")
    return make<ItemPicture>(ItemPicture::NORMAL, offers.front().itemType().id);
  return make<LoaderImage>("station/shopcategories", category.icon);
}

}  // namespace

void addScreenTitle(BasicStationScreen& screen, std::string_view title, std::string_view description) {
  screen.add(fittedLabel(Global::_ln(title), 300, theme::heading(34, theme::kText, Align::centre)),
             {.top = 14, .across = 0});
  if (description.empty()) return;
  screen.add(fittedLabel(Global::_ln(description), 520, theme::text(22, theme::kQuiet, Align::centre)),
             {.top = 70, .across = 0});
}

ShopMenuScreenUI::ShopMenuScreenUI() {
  addScreenTitle(*this, "shopmenu.title", "shopmenu.desc");
  const auto block = add(make<LayoutGroup>(column(24, {}, Align::centre)), {.across = 0, .down = kTop / 2});
  const auto grid = block->add(make<LayoutGroup>(tiles(3, {14, 14})));
  double delay = 0.1;
  for (const ShopCategory& category : kShopCategories) {
    const auto tile = grid->add(make<CategoryTile>(category.label, pictureOf(category), kCategoryTile));
    Global::engine->motion.tween(scope_, tile, 0.25).delay(delay += 0.04).from("alpha", 0);
    tile->onTriggered(scope_, [this, &category] {
      screenOptions.shopData.selectedShopCategory = category.label;
      goTo(category.view);
    });
  }
  block->add(theme::label(Global::_ln("shopmenu_sub.text"), theme::text(22, theme::kQuiet)));
}

}  // namespace quennary
