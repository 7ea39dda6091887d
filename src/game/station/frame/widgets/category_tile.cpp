#include "game/station/frame/widgets/category_tile.h"

#include "game/core/global.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {

CategoryTile::CategoryTile(std::string_view label, const DisplayObjectPtr& picture, Point size) {
  name = std::string(label).c_str();
  setSize(size.x, size.y);
  setSkin(Press::up, stretchableImage("factory_product_cat_bg1", 24));
  setSkin(Press::hover, stretchableImage("factory_product_cat_bg2", 24));
  setPressedScale(0.97f);
  add(stationImage("station_card_light"), {.across = 0, .down = -20});
  add(picture, {.across = 0, .down = -20});
  TextStyle style = theme::heading(24, theme::kText, Align::centre);
  style.capitals = false;
  add(fittedLabel(Global::_ln("menu." + std::string(label) + ".name"), size.x - 24, style),
      {.bottom = 16, .across = 0});
}

}  // namespace quennary
