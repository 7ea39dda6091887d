#include "game/station/shop/shop_carousel.h"

#include "display/engine.h"
#include "display/image.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/shop/shop_item_ui.h"

namespace quennary {
namespace {

/// Where a tile stands that is so many places right of the middle; the left side mirrors it.
struct StandPoint {
  float x, y, scale, alpha;
};
constexpr StandPoint kStandPoints[] = {
    {0, 0, 1, 1}, {290, -20, 0.6f, 0.9f}, {480, -90, 0.4f, 0.6f}, {610, -140, 0.3f, 0}};
constexpr int kFarthestPlace = int(std::size(kStandPoints)) - 1;
constexpr float kShortSwipe = 60, kLongSwipe = 250;

}  // namespace

ShopList_ListMenu::ShopList_ListMenu(const std::vector<ShopOffer>& offers)
    : ground_(add(make<Quad>(1.f, 1.f, 0, 0.3f))), band_(add(make<Container>())) {
  name = "carousel";
  for (const ShopOffer& offer : offers) {
    const auto tile = make<ShopItemUI>(offer);
    tile->pivotX = ShopItemUI::kSize.x / 2;
    tile->pivotY = ShopItemUI::kSize.y / 2;
    tile->alpha = 0;
    tile->setScale(kStandPoints[kFarthestPlace].scale);
    band_->insert(tile, 0);
    allItemsUI_.push_back(tile);
  }
  band_->setHandCursor(true);  // the ground leaves their margins to the buttons around it
  onTouch(scope_, [this](TouchEvent& event) {
    const Touch& touch = event.changed;
    if (touch.phase == Touch::Phase::began) touchMem_ = touch.place.x;
    if (touch.phase == Touch::Phase::ended && !event.cancelled)
      swiped((touchMem_ - touch.place.x) / matrixTo(nullptr).scale());
  });
}

void ShopList_ListMenu::swiped(float distance) {
  if (std::abs(distance) <= kShortSwipe) return;
  const int steps = std::abs(distance) > kLongSwipe ? 2 : 1;
  setSelectedIndex(selectedIndex_ + (distance < 0 ? -steps : steps));
}

void ShopList_ListMenu::turnWheel(float steps) {
  turned_ += steps;
  if (std::abs(turned_) < 0.9f) return;  // trackpads send parts of a step
  setSelectedIndex(selectedIndex_ + (turned_ > 0 ? 1 : -1));
  turned_ = 0;
}

void ShopList_ListMenu::setCarouselToItemType(int itemTypeId) {
  const auto found = std::ranges::find_if(
      allItemsUI_, [&](const auto& tile) { return tile->shopItem.itemType().id == itemTypeId; });
  setSelectedIndex(found == allItemsUI_.end() ? 0 : int(found - allItemsUI_.begin()));
}

void ShopList_ListMenu::setSelectedIndex(int index) {
  if (allItemsUI_.empty()) return;
  selectedIndex_ = std::clamp(index, 0, totalItems() - 1);
  setItemPosition();
  select(allItemsUI_[size_t(selectedIndex_)]->shopItem);
}

void ShopList_ListMenu::setItemPosition() {
  moving_.reset();
  for (int i = 0; i < totalItems(); ++i) {
    const auto& tile = allItemsUI_[size_t(i)];
    const int away = std::abs(i - selectedIndex_);
    const StandPoint& place = kStandPoints[std::min(away, kFarthestPlace)];
    const float across = i < selectedIndex_ ? -place.x : place.x;
    tile->visible = away <= kFarthestPlace;
    tile->touchable = place.alpha > 0;
    Global::engine->motion.tween(moving_, tile, 0.3)
        .to("x", across)
        .to("y", place.y)
        .to("scale", place.scale)
        .to("alpha", place.alpha);
  }
}

void ShopList_ListMenu::arrange() {
  ground_->setSize(ownWidth(), ownHeight());
  band_->moveTo(ownWidth() / 2, ownHeight() / 2);
  band_->setScale(std::clamp((ownHeight() - 20) / ShopItemUI::kSize.y, 0.5f, 1.3f));
  // The outer tiles must not reach into the next screen while this one slides away.
  setMask(Rect{0, 0, ownWidth(), ownHeight()});
}

}  // namespace quennary
