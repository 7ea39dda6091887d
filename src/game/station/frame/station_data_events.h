#pragma once

#include <string_view>

#include "base/value.h"
#include "game/core/dispatcher.h"

namespace quennary {

class ShipObject;
struct ProductionSlot;
struct RefinementSlot;

/// The stock of an item has changed. For materials it also tells how full their storage was and is.
struct StorageChange {
  static constexpr std::string_view kAsteroids = "asteroid_storage", kMaterials = "material_storage";

  std::string_view type;         ///< one of the two above; empty for items that need no storage
  int pAmount = 0, nAmount = 0;  ///< the storage's fill before and after
  int max = 0;                   ///< its capacity; 0 when that isn't known
  Value raw;                     ///< the server's "item_type_id" and "amount"; none for the docking cargo
};

/// What StationData raises on itself, each with the type that its handlers may take:
/// `stationData.addEventListener(scope_, StationDataEvents::SHIP_SOLD, [](const ShipObject& sold) {});`
/// A `Value` is the server's message unless a comment says otherwise. Not every notice has listeners: lists
/// follow CHANGED, and who has asked for something hears the answer through sendRequest().
struct StationDataEvents {
  struct Nothing {};

  /// The catalogues are there; once for each login.
  static constexpr Notice<Nothing> MODEL_READY{"MODEL_READY"};
  static constexpr Notice<Nothing> ENTERED{"ENTERED"};  ///< at every docking, after MODEL_READY
  static constexpr Notice<Nothing> RESET{"RESET"};      ///< the login is over; everything is about to go
  /// The server has refused a request, and nothing has changed. Carries the name of its answer.
  static constexpr Notice<std::string_view> REQUEST_REFUSED{"REQUEST_REFUSED"};
  /// Comes after every message that has changed the model, the player's points included, and after the notice
  /// that says what it was; also when a rented pack comes or ends. What lists something follows this:
  /// BasicStationScreen::follow().
  static constexpr Notice<Nothing> CHANGED{"CHANGED"};
  /// Balances and points; "cmd" names the message.
  static constexpr Notice<Value> PLAYER_UPDATE{"player_update"};

  // Ships
  static constexpr Notice<int> ACTIVE_SHIP_CHANGED{"ACTIVE_SHIP_CHANGED"};  ///< its id
  static constexpr Notice<ShipObject> SHIP_SOLD{"SHIP_SOLD"}, SHIP_ADDED{"SHIP_ADDED"};
  static constexpr Notice<Value> RESTORE_SPEEDUP{"RESTORE_SPEEDUP"}, RECHARGE_SPEEDUP{"RECHARGE_SPEEDUP"};
  /// A recharge or restore has begun or ended; the id of the ship.
  static constexpr Notice<int> SHIELD_CHANGED{"SHIELD_CHANGED"};

  // Fitting
  static constexpr Notice<Nothing> WEAPON_INSTALLED{"WEAPON_INSTALLED"};
  static constexpr Notice<Nothing> WEAPON_UNINSTALLED{"WEAPON_UNINSTALLED"};
  static constexpr Notice<Nothing> GENERATOR_INSTALLED{"GENERATOR_INSTALLED"};
  static constexpr Notice<Nothing> GENERATOR_UNINSTALLED{"GENERATOR_UNINSTALLED"};
  static constexpr Notice<Nothing> ROBOT_INSTALLED{"ROBOT_INSTALLED"}, ROBOT_UNINSTALLED{"ROBOT_UNINSTALLED"};
  static constexpr Notice<Nothing> AMMO_LOADED{"AMMO_LOADED"}, AMMO_UNLOADED{"AMMO_UNLOADED"};
  static constexpr Notice<Nothing> AMMO_LOADING_FAILED{"AMMO_LOADING_FAILED"};
  static constexpr Notice<Nothing> AMMO_UNLOADING_FAILED{"AMMO_UNLOADING_FAILED"};
  static constexpr Notice<Nothing> AMMO_GRADE_CHANGE{"AMMO_GRADE_CHANGE"};
  /// Each that changes what a ship carries. A slow answer may come when the player has gone on to another
  /// screen.
  static constexpr Notice<Nothing> FITTED[] = {WEAPON_INSTALLED,      WEAPON_UNINSTALLED, GENERATOR_INSTALLED,
                                               GENERATOR_UNINSTALLED, ROBOT_INSTALLED,    ROBOT_UNINSTALLED,
                                               AMMO_LOADED,           AMMO_UNLOADED};

  // Stock and shop
  static constexpr Notice<StorageChange> INVENTORY_UPDATE{"INVENTORY_UPDATE"};
  static constexpr Notice<Value> BOX_UNLOCKED{"BOX_UNLOCKED"};
  static constexpr Notice<Nothing> INVENTORY_UPDATE_FAILED{"INVENTORY_UPDATE_FAILED"};
  static constexpr Notice<Value> ITEM_BOUGHT{"ITEM_BOUGHT"}, ITEM_BOUGHT_FAILED{"ITEM_BOUGHT_FAILED"};

  // Factory and mining bots
  static constexpr Notice<Nothing> START_PRODUCTION{"start_production"}, START_REFINE{"start_refine"};
  static constexpr Notice<ProductionSlot> ON_PRODUCTION_COLLECTED{"on_production_collected"};
  static constexpr Notice<Nothing> ON_REFINE_COLLECTED{"on_refine_collected"};
  static constexpr Notice<Value> ON_EXTRA_SLOT_BOUGHT{"on_extra_slot_bought"};
  static constexpr Notice<Value> MINING_BOTS_ADD_PROCESS{"MINING_BOTS_ADD_PROCESS"};  ///< the process
  static constexpr Notice<Nothing> MINING_BOT_COLLECTED{"MINING_BOT_COLLECTED"};
  static constexpr Notice<ProductionSlot> ON_PRODUCTION_BOOSTED{"on_production_boosted"};
  static constexpr Notice<RefinementSlot> ON_REFINE_BOOSTED{"on_refine_boosted"};
  static constexpr Notice<RefinementSlot> ON_REFINE_YIELD{"on_refine_yield"};  ///< an empty one when refused

  // Upgrades
  static constexpr Notice<Value> UPGRADE_STARTED{"UPGRADE_STARTED"};          ///< the process
  static constexpr Notice<Value> ON_UPGRADE_FINISHED{"on_upgrade_finished"};  ///< the process
  static constexpr Notice<Value> UPGRADE_FAILED{"UPGRADE_FAILED"};
  static constexpr Notice<Value> ON_TURBO_UPGRADE{"on_turbo_upgrade"};
  static constexpr Notice<Nothing> SHIP_LEVELING_STATUS_UPDATE{"SHIP_LEVELING_STATUS_UPDATE"};
  static constexpr Notice<Nothing> EXTRA_UPGRADE_SLOTS_UPDATE{"EXTRA_PRODUCTION_SLOTS_UPDATE"};
};

}  // namespace quennary
