#include "game/progress/levels/celebration.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/frame/widgets/item_picture.h"

namespace quennary {
void showItem(Container& holder, int itemTypeId, Point size) {
  holder.clear();
  if (!Global::basePlayer->getItems().find(itemTypeId)) return;
  const auto picture = holder.add(make<ItemPicture>(ItemPicture::NORMAL, itemTypeId));
  picture->setSize(size.x, size.y);
  picture->moveTo(-size.x / 2, -size.y / 2);
}

void showStars(const ClipSprite& art, int count, std::string_view stem) {
  for (int place = 1; const DisplayObjectPtr star = art.find(fmt::format("{}{}", stem, place)); ++place)
    star->visible = place <= count;
}

void fillBar(ClipSprite& bar, double reached, double most) {
  if (bar.data.isNone()) bar.data = double(bar.width());
  bar.setClipWidth(float(bar.data.real() * (most > 0 ? std::clamp(reached / most, 0.0, 1.0) : 1)));
}

std::string itemName(int itemTypeId) {
  const ItemType* const type = Global::basePlayer->getItems().find(itemTypeId);
  return type ? Global::_ln(type->name + ".name") : "";
}

}  // namespace quennary
