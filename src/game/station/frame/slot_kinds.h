#pragma once

#include <string_view>

namespace quennary {

/// How the station shows one kind of a ship's slots. A new kind is a new row.
struct ShipSlotKind {
  std::string_view type;  ///< as ships and blueprints call it
  const char* icon = "";  ///< of an empty slot

  /// In the hangar: the words before its line of cells, if it has one, and the grounds of cells and badges.
  const char* line = nullptr;
  const char *ground = "", *lockedGround = "", *ammoGround = "";

  const char* screenIcon = "station_icon_BTN_x";  ///< of the screens that fill the slot
  const char* screenTitle = "station.mainbutton_view_SHIP_OVERVIEW.text";

  /// On a slot's card: the words while it is empty, and those on the button that fills or changes it.
  const char *empty = "", *fill = "", *change = "";
  const char *weaponType = nullptr, *weaponTypeIcon = nullptr;  ///< of the two weapons

  /// On the screen that loads it: how much a press loads, and the words.
  struct Restock {
    int step = 0;  ///< 0 for what isn't loaded
    const char *icon = "", *title = "", *more = "";
  } restock = {};
};

/// The hangar's lines come in this order; that of the weapons begins with the repair kit.
inline constexpr ShipSlotKind kSlotKinds[] = {
    {.type = "repair",
     .icon = "hangar_slot_icon_primary",
     .ground = "medicine",
     .lockedGround = "medicine",
     .ammoGround = "medicine",
     .screenIcon = "station_icon_BTN_repairkit",
     .screenTitle = "view.repairkit.title",
     .restock = {1, "station_icon_BTN_repairkit", "view.load_repairkit.title", "getmore_repairkit.text"}},
    {.type = "weapon",
     .icon = "hangar_slot_icon_primary",
     .line = "station.weapons_and_repairkit.text",
     .ground = "weapon",
     .lockedGround = "weapon",
     .ammoGround = "primary",
     .screenIcon = "station_icon_BTN_weapons",
     .screenTitle = "view.weapons.title",
     .empty = "no_weapon_installed.text",
     .fill = "change_weapon_button.text",
     .change = "change_weapon_button.text",
     .weaponType = "weapon_type_energy.text",
     .weaponTypeIcon = "station_fitting_ammo_energy",
     .restock = {500, "station_icon_BTN_ammo", "view.load_ammo.title", "getmore_ammo.text"}},
    {.type = "secondary",
     .icon = "hangar_slot_icon_secondary",
     .ground = "weapon",
     .lockedGround = "medicine_locked",
     .ammoGround = "secondary",
     .screenIcon = "station_icon_BTN_weapons",
     .screenTitle = "view.weapons.title",
     .empty = "no_weapon_installed.text",
     .fill = "change_weapon_button.text",
     .change = "change_weapon_button.text",
     .weaponType = "weapon_type_launcher.text",
     .weaponTypeIcon = "station_fitting_ammo_reocket",
     .restock = {500, "station_icon_BTN_ammo", "view.load_ammo.title", "getmore_ammo.text"}},
    {.type = "nuclear",
     .icon = "hangar_slot_icon_nuclear",
     .line = "station.nuclear.text",
     .ground = "item",
     .lockedGround = "item_locked",
     .screenIcon = "station_icon_BTN_nuclear",
     .screenTitle = "view.nuclear.title",
     .empty = "emptyslot_nuclear.title",
     .fill = "select_slot.text",
     .change = "uninstall_button.text",
     .restock = {1, "hangar_slot_icon_nuclear", "view.load_nuclear.title", "getmore_nuclear.text"}},
    {.type = "booster",
     .icon = "hangar_slot_icon_booster",
     .line = "station.booster.text",
     .ground = "item",
     .lockedGround = "item_locked",
     .screenIcon = "station_icon_BTN_booster",
     .screenTitle = "view.booster.title",
     .empty = "emptyslot_booster.title",
     .fill = "select_slot.text",
     .change = "uninstall_button.text",
     .restock = {1, "hangar_slot_icon_booster", "view.load_booster.title", "getmore_booster.text"}},
    {.type = "generator",
     .icon = "hangar_slot_icon_generator",
     .line = "station.generator.text",
     .ground = "item",
     .lockedGround = "item_locked",
     .screenIcon = "hangar_slot_icon_generator",
     .screenTitle = "view.generator.title",
     .empty = "emptyslot_generator.title",
     .fill = "install_button.text",
     .change = "uninstall_button.text"},
    {.type = "robot",
     .icon = "hangar_slot_icon_robot",
     .line = "station.robot.text",
     .ground = "item",
     .lockedGround = "item_locked",
     .screenIcon = "station_icon_BTN_robot",
     .screenTitle = "view.robot.title",
     .empty = "emptyslot_robot.title",
     .fill = "select_robot_button.text",
     .change = "UI_STATION_SLOTS_OVERVIEW.change"},
};

/// Unknown kinds have a row of their own.
inline const ShipSlotKind& slotKind(std::string_view type) {
  static constexpr ShipSlotKind kUnknown;
  for (const ShipSlotKind& kind : kSlotKinds)
    if (kind.type == type) return kind;
  return kUnknown;
}

}  // namespace quennary
