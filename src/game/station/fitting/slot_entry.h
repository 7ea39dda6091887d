#pragma once

#include "game/station/fitting/entry_card.h"

namespace quennary {

/// One slot of a ship, which is empty, filled or locked.
class FittingSlotItem : public EntryCard {
 public:
  static constexpr const char* AMMO = "AMMO";  ///< the "slotType" of the button that changes ammunition

  struct Data {
    std::string sectionType;  ///< "weapon", "secondary", "nuclear", "booster", "generator" or "robot"
    int slotIndex = 0;
    int itemTypeId = 0;  ///< 0 for an empty slot
    int itemId = 0, itemSize = 0;
    std::string itemInfo = {};  ///< the quantity, or the time that is left
    bool isSlotLocked = false;
    int requiredUnlockLevel = 0;
  };

  explicit FittingSlotItem(const Data& data);

 private:
  void addHead(const Data& data);
  void addItem(const Data& data);
  void addLock(int level);
};

/// The upgrade button with an item's stars beside it; `pressed` belongs to the scope.
std::shared_ptr<LayoutGroup> upgradeRow(Scope& scope, int itemTypeId, std::function<void()> pressed);

}  // namespace quennary
