/*
 * Builds a menu tile from two skins, a light, a picture and a translated name. The label serves
 * twice, as the display name and as the middle of the language key, so "ship" is looked up as
 * "menu.ship.name".
 */
#include "game/station/frame/widgets/category_tile.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

// The first entry of the model's ship list is the one shown. With no ships on offer, "ship" falls
// through to the drawn category picture like the other icons.
DisplayObjectPtr categoryPicture(std::string_view icon) {
  const auto ships = Global::basePlayer->part<StationData>().getShopItemsByCategory("ship");
  if (icon == "ship" && !ships.empty())
    return make<ItemPicture>(ItemPicture::NORMAL, ships.front().itemType().id);
  return make<LoaderImage>("station/shopcategories", icon);
}

}  // namespace

CategoryTile::CategoryTile(std::string_view label, std::string_view icon, Point size) {
  name = std::string(label).c_str();
  setSize(size.x, size.y);
  setSkin(Press::up, stretchableImage("factory_product_cat_bg1", 24));
  setSkin(Press::hover, stretchableImage("factory_product_cat_bg2", 24));
  setPressedScale(0.97f);
  add(stationImage("station_card_light"), {.across = 0, .down = -20});
  add(categoryPicture(icon), {.across = 0, .down = -20});
  TextStyle style = theme::heading(24, theme::kText, Align::centre);
  style.capitals = false;
  // 24 less than the tile leaves 12 units free on either side.
  add(fittedLabel(Global::_ln("menu." + std::string(label) + ".name"), size.x - 24, style),
      {.bottom = 16, .across = 0});
}

}  // namespace quennary
