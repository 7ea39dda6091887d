#pragma once

#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace quennary {

/// Which ship, slot or item the next screen is about. 0 and empty texts mean that nothing was said.
struct TransitionData {
  int shipId = 0;
  /// A section of the fitting ("weapon", "secondary", "repair", "booster", "nuclear", "robot", "generator"),
  /// "ship", or what is upgraded: "STORAGE_HANGAR", "STORAGE_ASTEROID", "STORAGE_REFINED_MATERIAL",
  /// "QUEST_BOTS".
  std::string type;
  int itemTypeId = 0;
  int slotIndex = 0;           ///< in its section, from 0
  std::string slotType;        ///< "AMMO" or "repair"
  int slotItemTypeId = 0;      ///< of the entry that was pressed
  int itemId = 0;              ///< of a robot or a ship
  int currentItemTypeId = 0;   ///< of the robot in the slot
  int weaponItemTypeId = 0;    ///< for the weapon's info page
  int overviewShipTypeId = 0;  ///< for the ship's info page
  std::string tacticalClass;
};

/// Narrows products; an empty text doesn't.
struct CategoryFilter {
  std::string category, sub1, sub2;
};

/// What the factory's screens open with.
struct FactoryOptions {
  int selectedType = -1;   ///< 0 refining, 1 production
  int selectedSlotId = 0;  ///< 0 when the way to the factory's products doesn't begin at one of its slots
  bool isExtraSlot = false;
  std::vector<CategoryFilter> selectedCategory;
  int singleItem = 0;  ///< the one item type that the product view shows
};

/// What the shop's screens open with.
struct ShopOptions {
  std::string selectedShopCategory;
  int itemTypeId = 0;
};

/// The arguments that one screen leaves for the next. They last for the visit and stay until they are
/// overwritten: `screenOptions.transitionData = {.shipId = id, .type = "weapon"};`
/// A screen to which the player returns finds `transitionData` as it left it.
///
/// The three members are what one feature tells another. What only its own screens pass among themselves a
/// feature declares in its own header and reaches by type: `screenOptions.of<StorageTabs>().selectedTab`.
class ScreenOptions {
 public:
  TransitionData transitionData;
  FactoryOptions factoryScreen;
  ShopOptions shopData;

  /// Made when first asked for.
  template <class Options>
  Options& of() {
    std::shared_ptr<void>& options = others_[typeid(Options)];
    if (!options) options = std::make_shared<Options>();
    return *static_cast<Options*>(options.get());
  }

 private:
  std::unordered_map<std::type_index, std::shared_ptr<void>> others_;
};

}  // namespace quennary
