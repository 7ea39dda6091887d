#pragma once

#include <string>
#include <vector>

#include "base/signal.h"
#include "controls/layout_group.h"
#include "game/station/frame/screen_options.h"
#include "game/station/hangar/widgets/hangar_ship_data.h"
#include "rules/fitting.h"

namespace quennary {

struct ItemType;
struct ShipSlot;

/// The loaded amount of one grade of ammunition, in a "weapon", "secondary" or "repair" cell.
class AmmoItem : public LayoutGroup {
 public:
  AmmoItem(int count, std::string_view slotType, size_t grade);
  /// Up to 9999 the number, above that its thousands and "k".
  static std::string countText(int count);
};

/// One slot of a ship in the hangar: what it holds with its amounts and stars, or the level that unlocks it.
/// It shows the moment it was made. The line "weapon" has the repair kit at index 0, the primary weapon at 1
/// and the secondary weapon at 2.
class SlotLineItem : public LayoutGroup {
 public:
  SlotLineItem(std::string_view lineType, int index, const HangarShipData& ship, float width);

  bool isSlotLocked = false;
  /// An unlocked cell was pressed; carries the arguments of the fitting screen.
  Signal<TransitionData> triggered;

  /// The texture of an empty slot; empty for an unknown type.
  static std::string_view getSlotIconByType(std::string_view slotType);
  /// Which of the secondary slot's unlock levels counts for a ship of this size.
  static int getPrimaryWeaponIndex(int size) { return size == 2 || size == 3 ? size - 1 : 0; }
  /// The top of that size's five class levels; 0 for an unknown size.
  static int getMaxShipLevel(int size) {
    return size >= 0 && size <= 3 ? std::max(size, 1) * kLevelsPerSize : 0;
  }
  /// The repair kit of a ship's size: the plain one for index 0, else the better one.
  static const ItemType& getRepairItemType(int size, int index, const StationData& model);
  /// The booster or bomb at this place among those in the slots that have something loaded.
  static WeaponType getDeviceWithAmmoInSlot(const std::vector<int>& slots, int index, const ShipObject& ship);

 private:
  struct Content {
    int itemTypeId = 0;     ///< whose stars are shown; 0 for an empty slot
    int pictured = 0;       ///< differs for the better repair kit
    std::vector<int> ammo;  ///< by grade
    std::string quantity, time;
  };
  Content findContent(const ShipSlot& slot, const HangarShipData& ship) const;
  void showContent(const Content& content, const HangarShipData& ship, float width);
  void showLock(int level, float width);

  const std::string type_;
  const bool primaryLine_;
  Scope scope_;
};

}  // namespace quennary
