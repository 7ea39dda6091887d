/*
 * Applies the server's news about the hangar's ships to the player's data and tells the station's
 * screens. A handler usually finds the ship by the message's "ship_id", changes it, and then
 * raises a StationDataEvents event, so listeners find the new state already in the model. News
 * about an unknown ship is dropped without an event, apart from the robot that comes out of one.
 * Shield processes live in the RepairController instead. Their beginnings and speed-ups go there,
 * while their ends write the ship's shield through one shared method.
 */
#include "game/core/debug.h"
#include "game/player/base_player.h"
#include "game/player/notifications.h"
#include "game/player/repairs.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_updates.h"

// What the server says about the ships in the hangar.
namespace quennary {
namespace {

constexpr char kFittingSound[] = "52_einbau_sound";

// The result tests false when the model has no ship of that id, so callers check it before they
// change anything through it.
ShipObject shipOf(const StationData& model, const Value& news) {
  return model.getShipById(news["ship_id"].number());
}

/// What the station's voice says when this has been loaded.
const char* announcementOf(const ItemType& type) {
  // The main category is checked first, so ammunition gets its own words whatever its
  // sub-categories are. Null means that nothing is said, and the caller then plays the fitting
  // sound alone.
  if (type.mainCategory == "ammo") return "Station_08";
  if (type.sub1Category == "booster") return "Station_10";
  if (type.sub1Category == "nuclear") return "Station_11";
  return type.sub2Category == "repair" ? "Station_09" : nullptr;
}

}  // namespace

void StationUpdates::setActiveShip(const Value& news) {
  // Servers name the ship by its record or by its id.
  const Value& told = news["active_ship"];
  // An id that the model doesn't know ends the method before the flags are touched, so the former
  // ship stays active.
  const int id = told.isObject() ? told["id"].number() : told.number();
  ShipObject chosen = model_.getShipById(id);
  if (!chosen) return;
  if (told.isObject()) chosen.update(told);
  // Every ship gets its flag anew, which keeps at most one id active: with ships 3, 7 and 9 and
  // news of 7, they become false, true, false.
  for (ShipObject& ship : model_.getShips()) ship.setActive(ship.getId() == id);
  play("Station_05");
  model_.dispatch(StationDataEvents::ACTIVE_SHIP_CHANGED, id);
}

void StationUpdates::onShipSold(const Value& news) {
  const ShipObject sold = shipOf(model_, news);
  if (!sold) return;
  // The list is built anew from the records of all ships but the sold one, and then replaces the
  // old one under "ships".
  Value others = Value::list();
  for (const ShipObject& ship : model_.getShips())
    if (ship.getId() != sold.getId()) others.push(ship.getData());
  player_.setValue("ships", others);
  // Its robots stay in the station.
  for (const Robot& robot : model_.getInventory().getRobotsByShipId(sold.getId()))
    Value(robot.getData()).set("ship_id", 0);
  // The list no longer holds the ship by now, so the event carries the object itself and not just
  // an id.
  model_.dispatch(StationDataEvents::SHIP_SOLD, sold);
}

void StationUpdates::onAmmoGradeChanged(const Value& news) {
  ShipObject ship = shipOf(model_, news);
  if (!ship) return;
  ship.setAmmoGrade(news["ammo_type_name"].view(), news["grade"].number());
  model_.dispatch(StationDataEvents::AMMO_GRADE_CHANGE);
}

// Loading and unloading share this. The amount is handed to the ship as it came, with nothing
// added or subtracted here. False tells the caller to leave out its sound and event.
bool StationUpdates::setAmmoCount(const Value& news) {
  ShipObject ship = shipOf(model_, news);
  if (!ship) {
    Debug::callErrorLog("Ammo loading failed, target ship not found with id: " + news["ship_id"].text());
    return false;
  }
  ship.setAmmoCount(news["item_type_id"].number(), news["amount"].number());
  return true;
}

void StationUpdates::onAmmoLoaded(const Value& news) {
  if (!setAmmoCount(news)) return;
  play(kFittingSound);
  if (const char* voice = announcementOf(player_.getItemType(news["item_type_id"].number()))) play(voice);
  model_.dispatch(StationDataEvents::AMMO_LOADED);
}

void StationUpdates::onUnAmmoLoaded(const Value& news) {
  if (setAmmoCount(news)) model_.dispatch(StationDataEvents::AMMO_UNLOADED);
}

void StationUpdates::onStationWeaponInstalled(const Value& news) {
  ShipObject ship = shipOf(model_, news);
  if (!ship) return;
  const int slot = news["slot_id"].number();
  // The message names the weapon by its type number only; the model supplies the weapon itself.
  ship.setSlot(slot, model_.getWeaponByType(news["weapon"].number()));
  play(slot == 1 ? "Station_06" : "Station_07", 1);
  play(kFittingSound);
  model_.dispatch(StationDataEvents::WEAPON_INSTALLED);
}

void StationUpdates::onStationWeaponUnInstalled(const Value& news) {
  ShipObject ship = shipOf(model_, news);
  if (!ship) return;
  // The empty weapon clears the slot.
  ship.setSlot(news["slot_id"].number(), {});
  model_.dispatch(StationDataEvents::WEAPON_UNINSTALLED);
}

void StationUpdates::onGeneratorInstalled(const Value& news) {
  ShipObject ship = shipOf(model_, news);
  if (!ship) return;
  ship.installGenerator(news["item_type_id"].number(), news["slot_id"].number());
  play(kFittingSound);
  model_.dispatch(StationDataEvents::GENERATOR_INSTALLED);
}

void StationUpdates::onGeneratorUninstalled(const Value& news) {
  ShipObject ship = shipOf(model_, news);
  if (!ship) return;
  // Unlike installing, this names the generator by its item type and not by its slot.
  ship.uninstallGenerator(news["item_type_id"].number());
  model_.dispatch(StationDataEvents::GENERATOR_UNINSTALLED);
}

void StationUpdates::onRobotInstalled(const Value& news) {
  if (news["robot"].empty()) return;
  model_.getInventory().setRobot(news["robot"]);
  play("Station_13", 1.2);
  play(kFittingSound);
  model_.dispatch(StationDataEvents::ROBOT_INSTALLED);
}

void StationUpdates::onRobotUninstalled(const Value& news) {
  // An unknown ship doesn't end this method, unlike the others: the robot must reach the inventory
  // either way. Only a missing robot record stops it.
  ShipObject ship = shipOf(model_, news);
  if (news["robot"].empty()) return;
  // A new robot comes from no ship.
  if (ship) ship.installRobot(news["robot"]);
  model_.getInventory().setRobot(news["robot"]);
  model_.dispatch(StationDataEvents::ROBOT_UNINSTALLED);
}

void StationUpdates::addRechargeProcess(const Value& news) {
  if (news["process"].empty()) return;
  player_.part<RepairController>().addRechargeProcess(news["process"]);
  // The ship's id is read from inside the process record here, not from the top of the message.
  // The event is the one that a changed shield value raises, so the same listeners serve both.
  model_.dispatch(StationDataEvents::SHIELD_CHANGED, news["process"]["ship_id"].number());
}

void StationUpdates::addRestoreProcess(const Value& news) {
  if (news["process"].empty()) return;
  player_.part<RepairController>().addRestoreProcess(news["process"]);
  model_.dispatch(StationDataEvents::SHIELD_CHANGED, news["process"]["ship_id"].number());
}

void StationUpdates::updateRechargeProcess(const Value& news) {
  RechargeProcess process = player_.part<RepairController>().getRechargeProcess(news["process_id"].number());
  // A speed-up for a process that the controller doesn't have is ignored, with no event.
  if (!process) return;
  process.speedUp(news["end_time"].integer());
  model_.dispatch(StationDataEvents::RECHARGE_SPEEDUP, news);
}

void StationUpdates::updateRestoreProcess(const Value& news) {
  RestoreProcess process = player_.part<RepairController>().getRestoreProcess(news["process_id"].number());
  if (!process) return;
  process.speedUp(news["end_time"].integer());
  model_.dispatch(StationDataEvents::RESTORE_SPEEDUP, news);
}

void StationUpdates::rechargeProcessEnd(const Value& news) {
  shieldReady(news, "settings.checkbox.recharge", "Notifications_05");
}

void StationUpdates::restoreProcessEnd(const Value& news) {
  // The new maximum is written before shieldReady writes the value, so the single SHIELD_CHANGED
  // that follows finds both in place.
  if (ShipObject ship = shipOf(model_, news)) ship.setMaxshield(news["new_max_shield_value"].number());
  shieldReady(news, "settings.checkbox.repair", "Notifications_06");
}

// The common end of recharging and restoring. The notification comes last and needs the ship's
// name, so an unknown ship gives neither event nor notification.
void StationUpdates::shieldReady(const Value& news, const char* text, const char* sound) {
  ShipObject ship = shipOf(model_, news);
  if (!ship) return;
  ship.setShield(news["new_shield_value"].number());
  model_.dispatch(StationDataEvents::SHIELD_CHANGED, ship.getId());
  player_.part<NotificationController>().tellIfAsked(news, text, ship.getName(), sound);
}

// The message brings no values: both the maximum and the current shield are set to what the ship
// itself gives as its full maximum.
void StationUpdates::restoreShipIntegrity(const Value& news) {
  ShipObject ship = shipOf(model_, news);
  if (!ship) return;
  ship.setMaxshield(ship.fullMaxShield());
  ship.setShield(ship.fullMaxShield());
  model_.dispatch(StationDataEvents::SHIELD_CHANGED, ship.getId());
}

}  // namespace quennary
