/*
 * Turns what the docked player's screens ask for into requests to the server. The commands don't
 * change the model: they read it only to decide what to send, such as whether a slot must be
 * emptied first or whether an item type is a ship. Changes come back as news, which the
 * StationUpdates object held here writes into the same model. Where one command sends several
 * requests, they go out one after the other without waiting for answers, so the order of the calls
 * matters.
 */
#include "game/station/frame/station_controller.h"

#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/station/frame/purchases.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_updates.h"

namespace quennary {

// Only a reference to the model is kept, here and for the updates' use, so the model has to
// outlive the controller.
GpuStationController::GpuStationController(StationData& model)
    : model_(model), updates_(std::make_unique<StationUpdates>(model)) {}

// Defined here because the header only declares StationUpdates, and the unique_ptr needs the
// complete type to delete it.
GpuStationController::~GpuStationController() = default;

void GpuStationController::startProduction(int slotId, int bluePrintId, int productionType,
                                           bool buyExtraSlot) {
  // The purchase must be sent first, as the work that follows is meant for the slot it provides.
  if (buyExtraSlot) Global::requests->buyTemporaryProductionSlot();
  Global::requests->startProduction(slotId, bluePrintId, productionType);
}

void GpuStationController::startRefineMaterial(int slotId, int bluePrintId, int amount, bool buyExtraSlot,
                                               const std::string& materialName) {
  // The material's name serves only this purchase; the refining request itself goes by the
  // blueprint.
  if (buyExtraSlot) Global::requests->buyTemporaryRefiningSlot(materialName);
  Global::requests->refineMaterial(slotId, bluePrintId, amount);
}

void GpuStationController::boostProductionSlot(int slotId) { Global::requests->boostProduction(slotId); }
void GpuStationController::boostRefiningSlot(int slotId) { Global::requests->boostRefiningSlot(slotId); }
void GpuStationController::increaseRefiningYield(int slotId) { Global::requests->increaseYield(slotId); }
void GpuStationController::collectRefiningSlot(int slotId) {
  Global::requests->collectRefiningResult(slotId);
}
void GpuStationController::collectProductionSlot(int slotId) {
  Global::requests->collectProductionResult(slotId);
}

void GpuStationController::sendMiningBot(int slotId, int blueprintId) {
  Global::requests->sendMiningBot(slotId, blueprintId);
}
void GpuStationController::collectMiningBot(int slotId) { Global::requests->collectMiningBot(slotId); }
void GpuStationController::buyExtraSlotMiningBot() { Global::requests->buyExtraMiningBotSlot(); }
void GpuStationController::increaseCapacityMiningBot(int slotId) {
  Global::requests->increaseCapacity(slotId);
}
void GpuStationController::turboProcessMiningBot(int slotId) {
  Global::requests->turboMiningBotProcess(slotId);
}
void GpuStationController::repairMiningBot(int slotId) { Global::requests->repairMiningBot(slotId); }

// The ship isn't marked active here. That happens in StationUpdates::setActiveShip, once the
// server has named it.
void GpuStationController::changeShip(int shipId) { Global::requests->changeShip(shipId); }
void GpuStationController::sellShip(int shipId) { Global::requests->sellShip(shipId); }
void GpuStationController::speedUpRecharging(int processId) { Global::requests->speedUpRecharge(processId); }
void GpuStationController::speedUpRestore(int processId) { Global::requests->speedUpRestore(processId); }

void GpuStationController::loadAmmoToShip(int shipId, int ammoId, int amount) {
  Global::requests->loadAmmoToShip(shipId, ammoId, amount);
}

void GpuStationController::unLoadAmmoToShip(int shipId, int ammoId, int amount) {
  // Both -500 and 500 ask for 500 to be unloaded.
  Global::requests->unloadShipAmmo(shipId, ammoId, std::abs(amount));
}

void GpuStationController::setAmmoGrade(int shipId, const std::string& ammoType, int ammoGrade) {
  Global::requests->setAmmoGrade(shipId, ammoType, ammoGrade);
}

void GpuStationController::changeWeapon(int shipId, int currentSlot, int itemTypeId) {
  const ShipObject ship = model_.getShipById(shipId);
  if (!ship) return;
  // Three cases follow. An empty slot gets just the install request. With type 12 fitted, choosing
  // 15 sends an uninstall and then an install, while choosing 12 again sends only the uninstall.
  const WeaponType fitted = ship.getSlot(currentSlot);
  if (fitted) uninstallWeapon(shipId, currentSlot);
  if (fitted.getItemTypeId() == itemTypeId) return;
  Global::requests->installWeapon(shipId, currentSlot, itemTypeId);
}

void GpuStationController::uninstallWeapon(int shipId, int currentSlot) {
  Global::requests->uninstallWeapon(shipId, currentSlot);
}

void GpuStationController::installShipGenerator(int shipId, int itemTypeId, int slotIndex) {
  const ShipObject ship = model_.getShipById(shipId);
  if (!ship) return;
  // A slot value of 0 or less counts as empty. Unlike with weapons, choosing the type that is
  // already fitted takes it out and installs it again.
  if (const int fitted = ship.getGeneratorSlot(slotIndex); fitted > 0) uninstallShipGenerator(fitted, shipId);
  Global::requests->installGenerator(shipId, itemTypeId, slotIndex);
}

// The generator comes before the ship here, the other way round than in the neighbouring methods
// and in the request. Both are plain ints, so the compiler won't notice a swap.
void GpuStationController::uninstallShipGenerator(int generatorTypeId, int shipId) {
  Global::requests->uninstallGenerator(shipId, generatorTypeId);
}

void GpuStationController::installShipRobot(int shipId, int robotId, int slotIndex) {
  const ShipObject ship = model_.getShipById(shipId);
  if (!ship) return;
  // The fitted robot is looked up among the inventory's robots, and it is its own id, not its item
  // type, that the uninstall request needs.
  if (const Robot fitted = ship.getRobotDataBySlot(slotIndex, model_.getInventory().getRobots()))
    uninstallShipRobot(shipId, fitted.getId(), slotIndex);
  Global::requests->installRobot(shipId, robotId, slotIndex);
}

void GpuStationController::uninstallShipRobot(int shipId, int robotId, int slotIndex) {
  Global::requests->uninstallRobot(shipId, robotId, slotIndex);
}

// If the item type has a ship blueprint, the request names that ship's tactical class instead of
// the item, so two ships of one class lead to the same upgrade. All other types are upgraded as
// items.
void GpuStationController::upgradeItem(int itemTypeId) {
  if (const ShipBlueprint ship = model_.getShipBlueprintByItemTypeId(itemTypeId))
    Global::requests->upgradeTacticalClass(ship.getTacticalClass());
  else
    Global::requests->upgradeItem(itemTypeId);
}

// Makes the same choice as upgradeItem, so that the turbo reaches the upgrade which that method
// started for this item type.
void GpuStationController::turboUpgradeItem(int itemTypeId) {
  if (const ShipBlueprint ship = model_.getShipBlueprintByItemTypeId(itemTypeId))
    Global::requests->turboUpgradeTacticalClass(ship.getTacticalClass());
  else
    Global::requests->turboUpgradeItem(itemTypeId);
}

void GpuStationController::buyTemporaryUpgradeSlot() { Global::requests->buyTemporaryUpgradeSlot(); }

void GpuStationController::buyItemFromShop(int shopItemId, int amount) {
  Global::requests->buyItemFromShop(shopItemId, amount);
  // Reports the order as soon as it is sent, not when the server confirms it. An offer that the
  // inventory doesn't know is still requested, but goes unreported.
  if (const ShopOffer offer = model_.getInventory().getShopItem(shopItemId)) reportOrder(offer, amount);
}

void GpuStationController::unlockLockbox(int blueprintId) { Global::requests->unlockLockbox(blueprintId); }

}  // namespace quennary
