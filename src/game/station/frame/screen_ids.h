/*
 * Names the station's screens by text ids that are known at compile time, so tables such as the
 * hub's can hold them. An Id is a plain pointer: == between two of them compares addresses, so
 * compare text through a string_view or Name.
 */
#pragma once

namespace quennary {

/// The ids of the station's screens. Asking for one that no feature has installed only shows an alert.
struct ScreenId {
  using Id = const char*;
  // The console's "screen" command takes the text, not the constant's name: "screen main_screen".
  static constexpr Id MAIN = "main_screen";

  static constexpr Id HANGAR = "hangar_screen";
  static constexpr Id SHIP_INFO = "ship_info_screen";
  // Upper and lower case are mixed among the ids, so copy the text exactly.
  static constexpr Id WEAPON_INFO = "WEAPON_INFO_SCREEN";
  static constexpr Id ITEM_INFO = "ITEM_INFO_SCREEN";

  static constexpr Id FITTING = "fitting_screen";
  // The texts here start with "ship_fitting", but that of FITTING doesn't, so a prefix can't pick
  // out the group.
  static constexpr Id FITTING_DEVICES = "ship_fitting_devices_list";
  static constexpr Id FITTING_RESTOCK = "ship_fitting_restock";
  static constexpr Id FITTING_AMMO = "ship_fitting_ammo";
  static constexpr Id FITTING_WEAPON = "ship_fitting_weapon";

  static constexpr Id ITEM_UPGRADE = "ITEM_UPGRADE_SCREEN";
  static constexpr Id WEAPON_UPGRADE = "WEAPON_UPGRADE_SCREEN";
  static constexpr Id SHIP_UPGRADE = "ship_upgrade_screen";
  static constexpr Id UPGRADE_PARTS = "UPGRADES_PARTS_SCREEN";

  static constexpr Id FACTORY = "factory_screen";
  static constexpr Id FACTORY_SELECT_MATERIAL = "factory_select_material_screen";
  static constexpr Id FACTORY_CATEGORIES = "factory_categorys_screen";
  static constexpr Id FACTORY_SELECT_PRODUCT = "factory_select_product_screen";
  static constexpr Id FACTORY_PRODUCT_VIEW = "factory_product_view_screen";

  static constexpr Id MINING_BOTS = "mining_bots_main_screen";
  static constexpr Id MINING_BOTS_SELECT = "mining_bots_select_screen";

  static constexpr Id SHOP_MENU = "shop_menu_screen";
  static constexpr Id SHOP_AMMO = "shop_menu_list_ammo_screen";
  static constexpr Id SHOP_SHIPS = "shop_menu_list_ship_screen";
  static constexpr Id SHOP_LIST = "shop_menu_list_standart_screen";
  static constexpr Id LOCK_BOX = "LOCK_BOX_OVER_VIEW_SCREEN";
  static constexpr Id STORAGE = "STORAGE_SCREEN";

  // The hub's alliance button leads here for members and to ALLIANCE_LIST for others.
  static constexpr Id ALLIANCE = "ALLIANCE_OVERVIEW_SCREEN";
  static constexpr Id ALLIANCE_LIST = "ALLIANCE_LIST_OVERVIEW_SCREEN";
  static constexpr Id ALLIANCE_DETAILS = "ALLIANCE_DETAILS_OVERVIEW_SCREEN";
};

}  // namespace quennary
