#pragma once

#include "base/scope.h"
#include "base/signal.h"
#include "controls/control.h"

namespace quennary {

class Quad;
class ShopItemUI;
class ShopOffer;

/// The carousel of the shop. The selected tile stands in the middle at full size and up to three on each side
/// smaller and fainter. A swipe, which may begin between tiles, moves it by one or two, the wheel by one; a
/// tap does nothing. Its layout must give it a size.
class ShopList_ListMenu : public Control {
 public:
  explicit ShopList_ListMenu(const std::vector<ShopOffer>& offers);

  /// The first tile when none has that item type.
  void setCarouselToItemType(int itemTypeId);
  /// Stops at both ends.
  void setSelectedIndex(int index);
  void leftPressed() { setSelectedIndex(selectedIndex_ - 1); }
  void rightPressed() { setSelectedIndex(selectedIndex_ + 1); }
  /// For the screen, which also hears the wheel between the tiles.
  void turnWheel(float steps);
  int selectedIndex() const { return selectedIndex_; }
  int totalItems() const { return int(allItemsUI_.size()); }
  std::string_view kind() const override { return "carousel"; }

  Signal<const ShopOffer&> select;  ///< the offer in the middle, after every step

 protected:
  void arrange() override;

 private:
  void setItemPosition();
  void swiped(float distance);

  std::shared_ptr<Quad> ground_;
  std::shared_ptr<Container> band_;
  std::vector<std::shared_ptr<ShopItemUI>> allItemsUI_;
  int selectedIndex_ = 0;
  float touchMem_ = 0, turned_ = 0;
  Scope moving_, scope_;
};

}  // namespace quennary
