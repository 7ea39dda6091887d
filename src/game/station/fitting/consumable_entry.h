#pragma once

#include "game/station/fitting/entry_card.h"

namespace quennary {

struct ItemType;

/// The entry of something that is loaded onto a ship or put into a device slot, with how much of it is on the
/// ship and in the station. Generators and robots show one number: the stock, or the time that is left.
class FittingAmmoItemRenderer : public EntryCard {
 public:
  struct Data {
    /// "repair", "booster", "nuclear", "generator", "robot", or "weapon" for ammunition.
    std::string sectionType;
    const ItemType& itemType;
    int64_t installedAmmoCount = 0;  ///< of a robot its milliseconds
    int inventoryAmmoCount = 0;
    int itemId = 0;  ///< of a robot
    bool isItemSelected = false, isProducable = false;
    std::string iconTexture = {};  ///< of an ammunition's grade; it takes the place of the info button
  };

  explicit FittingAmmoItemRenderer(const Data& data);

 private:
  void addCount(Name id, std::string_view captionKey, const std::string& value, float top, int side,
                bool selected);
  void addActions(const Data& data, float top);
};

/// Ends a short list of robots and leads to the shop.
class FittingShopLinkItemRenderer : public EntryCard {
 public:
  FittingShopLinkItemRenderer();
};

}  // namespace quennary
