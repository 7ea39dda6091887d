#include "game/station/shop/shop_menu_screen.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/station/frame/widgets/category_tile.h"
#include "game/station/frame/widgets/heading.h"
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

}  // namespace

ShopMenuScreenUI::ShopMenuScreenUI() {
  addHeading(*this, "shopmenu.title", "shopmenu.desc");
  const auto block = add(make<LayoutGroup>(column(24, {}, Align::centre)), {.across = 0, .down = kTop / 2});
  const auto grid = block->add(make<LayoutGroup>(tiles(3, {14, 14})));
  double delay = 0.1;
  for (const ShopCategory& category : kShopCategories) {
    const auto tile = grid->add(make<CategoryTile>(category.label, category.icon, kCategoryTile));
    Global::engine->motion.tween(scope_, tile, 0.25).delay(delay += 0.04).from("alpha", 0);
    tile->onTriggered(scope_, [this, &category] {
      screenOptions.shopData.selectedShopCategory = category.label;
      goTo(category.view);
    });
  }
  const auto note = block->add(make<LayoutGroup>(row(0, kGroundPadding)));
  note->setBackground(stationGround());
  note->add(theme::label(Global::_ln("shopmenu_sub.text"), theme::text(22, theme::kQuiet)));
}

}  // namespace quennary
