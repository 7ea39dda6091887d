#include "game/station/fitting/devices_screen.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/fitting_mapping.h"
#include "game/station/fitting/consumable_entry.h"
#include "game/station/fitting/slots_screen.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/frame/widgets/station_art.h"
#include "rules/combat.h"

namespace quennary {

ShipFittingDevicesListScreenUI::ShipFittingDevicesListScreenUI()
    : slot_(screenOptions.transitionData.slotIndex + 1) {
  if (!currentShip) return;
  add(make<SectionHeader>(ShipFittingSlotsListUI::getSectionItemByType(sectionType),
                          Global::_ln(sectionType + "_selection.title"),
                          Global::_ln(sectionType + "_selection.desc")),
      SectionHeader::kPlace);
  const bool generators = sectionType == "generator";
  entries_ = addList(EntryCard::kWidth, 0, generators ? 54 : 0);
  if (generators) {
    const auto note = add(make<LayoutGroup>(row(0, kGroundPadding)), {.bottom = 6, .across = 0});
    note->setBackground(stationGround());
    note->add(theme::label(Global::_ln("special_equipment_info.text"), theme::text(20, theme::kQuiet)));
  }
  showDevices();

  onEntry(INSTALL_ITEM, [this](const Value& entry) { install(entry); });
  onEntry(UNINSTALL_ITEM, [this](const Value& entry) {
    change("onRobotUninstalled", [this, robot = entry["itemId"].number()] {
      stationController.uninstallShipRobot(currentShip.getId(), robot, slot_);
    });
  });
  onEntry(GET_MORE_ITEMS, [this](const Value& entry) {
    screenOptions.shopData.selectedShopCategory = sectionType;
    if (entry.has("itemTypeId")) screenOptions.shopData.itemTypeId = entry["itemTypeId"].number();
    goTo(ScreenId::SHOP_LIST);
  });
  onEntry(PRODUCE_ITEM, [this](const Value& entry) {
    produce(entry["itemTypeId"].number(), sectionType == "booster" ? sectionType : "");
  });
  onStock([this] { showDevices(); });
  onModel({StationDataEvents::ROBOT_INSTALLED, StationDataEvents::GENERATOR_INSTALLED}, [this] {
    if (changing_) return goBack();
    showDevices();  // a late answer, for another slot
  });
  onModel({StationDataEvents::ROBOT_UNINSTALLED, StationDataEvents::AMMO_LOADED}, [this] {
    showDevices();
    fadeIn(entries_);
  });
}

void ShipFittingDevicesListScreenUI::showDevices() {
  entries_->clear();
  if (sectionType == "robot") return showRobots();
  for (const ItemType* device : stationData.getInventory().getItemTypes("special", sectionType)) {
    if (isActive(*device) ||
        (sectionType == "nuclear" && !currentShip.getBlueprint().canFitWeapon(device->id)))
      continue;
    entries_->add(make<FittingAmmoItemRenderer>(FittingAmmoItemRenderer::Data{
        .sectionType = sectionType,
        .itemType = *device,
        .installedAmmoCount = currentShip.getAmmoCount(device->id),
        .inventoryAmmoCount = stationData.getInventory().getItem(device->id).amount,
        .isProducable = stationData.isProduceAble(device->id)}));
  }
}

bool ShipFittingDevicesListScreenUI::isActive(const ItemType& device) const {
  if (sectionType == "generator") return currentShip.hasGeneratorInstalled(device.id);
  // The shield booster and the slug booster share a place, so with both on board both stay in the list.
  constexpr int kShield = ActionConfig::AMMO_ID_B1, kSlug = ActionConfig::AMMO_ID_B7;
  for (const int slot : FittingMapping::getSlotList(sectionType)) {
    const WeaponType fitted = currentShip.getSlot(slot);
    if (fitted.getItemTypeId() != device.id) continue;
    const int ammo = fitted.getAmmoId(), rival = ammo == kShield ? kSlug : ammo == kSlug ? kShield : 0;
    return currentShip.getBlueprint().canFitWeapon(device.id) && currentShip.getAmmoCount(ammo) > 0 &&
           currentShip.getAmmoCount(rival) == 0;
  }
  return false;
}

void ShipFittingDevicesListScreenUI::showRobots() {
  constexpr size_t kFullList = 3;
  const auto show = [this](const Robot& robot, bool selected) {
    entries_->add(make<FittingAmmoItemRenderer>(
        FittingAmmoItemRenderer::Data{.sectionType = sectionType,
                                      .itemType = player.getItemType(robot.getItemTypeId()),
                                      .installedAmmoCount = robot.getRemainingTime(),
                                      .itemId = robot.getId(),
                                      .isItemSelected = selected}));
  };
  const std::vector<Robot> aboard = stationData.getInventory().getRobotsByShipId(currentShip.getId());
  if (const Robot own = firstWith(aboard, &Robot::getSlotId, slot_)) show(own, true);
  for (const Robot& idle : stationData.getInventory().getRobots(true))
    if (!firstWith(aboard, &Robot::getItemTypeId, idle.getItemTypeId())) show(idle, false);
  if (entries_->children().size() < kFullList) entries_->add(make<FittingShopLinkItemRenderer>());
}

void ShipFittingDevicesListScreenUI::install(const Value& entry) {
  const int itemTypeId = entry["itemTypeId"].number();
  if (sectionType == "booster" || sectionType == "nuclear") {
    screenOptions.transitionData.itemTypeId = itemTypeId;
    return goTo(ScreenId::FITTING_RESTOCK);
  }
  if (sectionType == "robot") {
    change("onRobotInstalled", [this, robot = entry["itemId"].number()] {
      stationController.installShipRobot(currentShip.getId(), robot, slot_);
    });
  } else {
    change("onGeneratorInstalled",
           [=, this] { stationController.installShipGenerator(currentShip.getId(), itemTypeId, slot_); });
  }
}

}  // namespace quennary
