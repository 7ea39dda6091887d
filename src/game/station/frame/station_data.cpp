#include "game/station/frame/station_data.h"

#include <algorithm>

#include "base/log.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/external_data.h"
#include "game/player/mastery.h"
#include "game/player/mining_bots.h"
#include "game/player/rented_packs.h"
#include "game/player/repairs.h"
#include "game/space/combat/cargo_controller.h"
#include "rules/items.h"

// How the model is filled and emptied, and what it follows also while the player is in space.
namespace quennary {

StationData::StationData(BasePlayer& player) : player_(player), inventory_(player) {
  player.informed.connect(scope_, [this](const Value&) { resetStation(); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { resetStation(); });
  Global::server->addExtensionListener(scope_, "onEnterStation", [this](const Value& entry) {
    if (!refuses(entry)) updateData(entry);
  });
  Global::server->addExtensionListener(scope_, "onNewShipInHangar",
                                       [this](const Value& news) { onNewShipInHangar(news); });
  const auto changed = [this] {
    if (ready_) dispatch(StationDataEvents::CHANGED);
  };
  Global::dispatcher->addEventListener(scope_, RentEvent::UPDATE, changed);
  player.part<RentController>().ended.connect(scope_, changed);
  // A new level opens what was locked.
  Global::dispatcher->addEventListener(scope_, PlayerUpdateEvent::EXP_UPDATE, changed);
  // Material on its way has its room in the storage already.
  Global::server->addExtensionListener(scope_, "onTransfersCancelled",
                                       [changed](const Value&) { changed(); });
  player.part<ExternalDataController>().updated.connect(
      scope_, [this](const Value& news, int amountBefore) { onStationInventoryUpdate(news, amountBefore); });
}

void StationData::resetStation() {
  if (!std::exchange(ready_, false)) return;
  dispatch(StationDataEvents::RESET);
  tables_ = {};
  inventory_.setPriceList({});
  productionSlots_.clear();
  refinementSlots_.clear();
  extraUpgradeSlots_.clear();
  screensHistory.clear();
  hasCargo = false;
}

void StationData::updateData(const Value& entry) {
  if (!ready_) readCatalogues(entry);
  // A server that tells these again knows better than the messages that were missed in space.
  if (const Value* ships = entry.find("ships")) readShips(*ships);
  if (const Value* stock = entry.find("inventory")) player_.part<ExternalDataController>().update(*stock);
  if (const Value* slots = entry.find("production_processes"))
    productionSlots_ = recordsOf<ProductionSlot>(*slots);
  if (const Value* slots = entry.find("refining_processes"))
    refinementSlots_ = recordsOf<RefinementSlot>(*slots);
  if (const Value* slots = entry.find("extra_upgrade_slots")) extraUpgradeSlots_ = recordsOf<Record>(*slots);
  std::erase_if(productionSlots_, std::logical_not());
  std::erase_if(refinementSlots_, std::logical_not());
  readPlayer(entry);
  if (const Value* cargo = entry.find("cargo")) readCargo(*cargo);

  if (!std::exchange(ready_, true)) dispatch(StationDataEvents::MODEL_READY);
  dispatch(StationDataEvents::ENTERED);
}

void StationData::readCatalogues(const Value& entry) {
  tables_.ships = recordsOf<ShipBlueprint>(entry["ship_blueprints"]);
  for (const ShipBlueprint& ship : tables_.ships) tables_.shipsByType[ship.getItemTypeId()] = ship;
  tables_.bounds = entry["min_max_values"];

  const Value weapons = entry["weapons"].clone();
  for (auto [id, weapon] : weapons.entries()) weapon.set("id", Value(id).number());
  tables_.weapons = recordsOf<WeaponType>(weapons);
  for (const WeaponType& weapon : tables_.weapons)
    tables_.weaponsByType.emplace(weapon.getItemTypeId(), weapon);

  tables_.upgrades = UpgradeBlueprints(entry["upgrade_blueprints"]);
  for (const UpgradeBlueprint& step : recordsOf<UpgradeBlueprint>(entry["upgrade_blueprints"]))
    tables_.firstUpgrades.emplace(step.getItemTypeId(), step);

  readProduction(entry["production_blueprints"]);
  tables_.refinements = recordsOf<RefinementBlueprint>(entry["refining_blueprints"]);
  std::erase_if(tables_.refinements, std::logical_not());
  tables_.boxes = recordsOf<LockboxBlueprint>(entry["lockbox_blueprints"]);
  if (!entry.has("miningbot_blueprints"))
    logInfo("station", "** WARNING! ** Cannot setup bots bluePrints, no data!");
  tables_.bots = MiningBotBlueprints(entry["miningbot_blueprints"]);
  inventory_.setPriceList(entry["pricelist"]);
}

/// The materials of a product are those that the player information tells under the same key.
void StationData::readProduction(const Value& blueprints) {
  const Value& informed = player_.getProductionBlueprints();
  for (size_t i = 0; i < blueprints.size(); ++i) {
    Value record = blueprints.at(i).clone();
    const Value& needs =
        blueprints.isObject() ? informed[blueprints.entries()[i].key.view()] : informed.at(i);
    for (const auto& [key, value] : needs.entries())
      if (key.view().starts_with("item_")) record.set(key, value);
    const ProductionBlueprint product(record);
    tables_.products.push_back(product);
    tables_.productsByType[product.itemTypeId()].push_back(product);
  }
}

void StationData::readShips(const Value& told) {
  const std::vector<ShipObject> before = ready_ ? getShips() : std::vector<ShipObject>();
  std::vector<ShipObject> ships = recordsOf<ShipObject>(told);
  std::ranges::stable_sort(ships, {}, [&](const ShipObject& ship) -> ptrdiff_t {
    if (!ready_) return ship.isActive() ? 0 : 1;
    return std::ranges::find(before, ship.getId(), &ShipObject::getId) - before.begin();
  });
  Value records = Value::list();
  for (const ShipObject& ship : ships) records.push(ship.getData());
  player_.setValue("ships", records);
}

void StationData::readPlayer(const Value& entry) {
  player_.part<MiningBotStatus>().updateProcesses(entry["miningbot_processes"]);
  player_.part<RepairController>().updateProcessList(entry["recharge_processes"], entry["restore_processes"]);

  auto& mastery = player_.part<MasteryLevelingStatus>();
  mastery.updateShipsLeveling(entry["ship_leveling_status"]);
  mastery.updateWeaponsLeveling(entry["weapon_leveling_status"]);
  entry["upgrade_statuses"].each([&](const Value& item) {
    if (const int level = item["level"].number(); level > 0)
      mastery.upgradeItem(item["item_type_id"].number(), level);
  });
  if (const Value* processes = entry.find("upgrade_processes")) mastery.updateUpgradeProcesses(*processes);

  if (ShipObject flown = getShipById(entry["active_ship"]["id"].number())) flown.update(entry["active_ship"]);
  entry["robots"].each([this](const Value& time) {
    if (Value robot = inventory_.getRobot(time["robot_id"].number()).getData(); !robot.empty())
      robot.set("remaining_time", time["remaining_time"]);
  });
}

void StationData::readCargo(const Value& cargo) {
  cargoAmount_ = 0;
  for (const CargoItem& item : CargoController::parseCargo(cargo)) cargoAmount_ += item.amount;
  if (cargoAmount_ > 0) hasCargo = true;
}

void StationData::getCargo() {
  hasCargo = false;
  StorageChange change = getStorage(StorageChange::kAsteroids);
  change.pAmount -= cargoAmount_;
  dispatch(StationDataEvents::INVENTORY_UPDATE, change);
}

int StationData::capacityOf(int itemTypeId) const {
  const int level = player_.part<MasteryLevelingStatus>().getItemLevel(itemTypeId);
  const UpgradeBlueprint step = getUpgradeBlueprintForLevel(itemTypeId, level);
  // The player information tells the storages too, for those who ask before the first docking.
  return (step ? step : player_.part<ExternalDataController>().getUpgradeBlueprint(itemTypeId, level))
      .getValue1();
}

int StationData::getHangarPlaces() const { return std::max(capacityOf(item::kHangar), 1); }

StorageChange StationData::getStorage(std::string_view type) const {
  const bool raw = type == StorageChange::kAsteroids;
  const int fill = inventory_.getInventoryFillByCategories(raw ? "material::raw" : "material::refined");
  return {.type = raw ? StorageChange::kAsteroids : StorageChange::kMaterials,
          .pAmount = fill,
          .nAmount = fill,
          .max = capacityOf(raw ? item::kRawStorage : item::kRefinedStorage)};
}

void StationData::onStationInventoryUpdate(const Value& news, int amountBefore) {
  if (!ready_) return;
  // The amount is the server's either way, and the player's record has taken it already.
  if (!succeeded(news)) dispatch(StationDataEvents::INVENTORY_UPDATE_FAILED);
  const ItemType* const type = inventory_.getItemType(news["item_type_id"].number());
  if (!type) return;
  StorageChange change;
  if (type->sub1Category == "raw" || type->sub1Category == "refined") {
    change = getStorage(type->sub1Category == "raw" ? StorageChange::kAsteroids : StorageChange::kMaterials);
    change.pAmount -= news["amount"].number() - amountBefore;
  }
  change.raw = news;
  dispatch(StationDataEvents::INVENTORY_UPDATE, change);
  dispatch(StationDataEvents::CHANGED);
}

void StationData::onNewShipInHangar(const Value& news) {
  const ShipObject ship(news["ship"]);
  if (!ready_ || !ship || getShipById(ship.getId())) return;
  Value ships = player_.getShips();
  ships.push(ship.getData());
  player_.setValue("ships", ships);
  dispatch(StationDataEvents::SHIP_ADDED, ship);
  dispatch(StationDataEvents::CHANGED);
}

}  // namespace quennary
