#pragma once

#include "game/player/items.h"
#include "game/player/weapon_type.h"

namespace quennary {

/// An offer of the station's shop. Its price follows the level to which the player has brought the item.
class ShopOffer : public Record {
 public:
  using Record::Record;
  int id() const { return whole("id"); }          ///< that a purchase names
  int amount() const { return whole("amount"); }  ///< sold together
  const ItemType& itemType() const;
  std::string mainCategory() const { return text("mainCategory"); }  ///< of the shop, not of the item
  std::string sub1Category() const { return text("sub1Category"); }
  std::string sub2Category() const { return text("sub2Category"); }
  std::string sub3Category() const { return text("sub3Category"); }
  int currency() const { return whole("currency"); }  ///< 0 solar, 1 credits
  bool isPremium() const { return currency() == 0; }
  int getPrice() const;
};

/// A weapon in store, with what it can do.
struct WeaponItem {
  InventoryItem item;
  WeaponType weapon;
};

}  // namespace quennary
