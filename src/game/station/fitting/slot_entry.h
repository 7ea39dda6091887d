#pragma once

#include "game/station/fitting/entry_card.h"

namespace quennary {

struct ShipSlot;

/// One slot of a ship, which is empty, filled or locked.
class FittingSlotItem : public EntryCard {
 public:
  static constexpr const char* AMMO = "AMMO";  ///< the "slotType" of the button that changes ammunition

  explicit FittingSlotItem(const ShipSlot& slot);

 private:
  void addHead(const ShipSlot& slot);
  void addItem(const ShipSlot& slot);
  void addLock(int level);
};

/// The upgrade button with an item's stars beside it; `pressed` belongs to the scope.
std::shared_ptr<LayoutGroup> upgradeRow(Scope& scope, int itemTypeId, std::function<void()> pressed);

}  // namespace quennary
