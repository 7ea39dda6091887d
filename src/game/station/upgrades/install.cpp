#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/station/upgrades/item_upgrade_screen.h"
#include "game/station/upgrades/parts_screen.h"
#include "game/station/upgrades/process_list_popup.h"
#include "game/station/upgrades/ship_upgrade_screen.h"
#include "game/windows/popups/popup_manager.h"
#include "rules/combat.h"

namespace quennary {
namespace {

/// A sample about the item type that `choose` picks.
Sample upgradeSample(const char* name, const char* screen, const char* type,
                     std::function<int(const StationData&)> choose) {
  return stationSample(name, screen, [type, choose](ScreenOptions& options, StationData& model) {
    options.transitionData = {
        .shipId = model.getActiveShip().getId(), .type = type, .itemTypeId = choose(model)};
  });
}

int sampleWeapon(const StationData& model) { return model.getActiveShip().getSlot(1).getItemTypeId(); }
int sampleShip(const StationData& model) { return model.getActiveShip().getItemTypeId(); }
int sampleBot(const StationData& model) {
  return model.getInventory().getItemTypes("special", "miningbot").at(0)->id;
}

/// By item type, the textures of its stars from left to right.
Value describeStars() {
  Value all = Value::object();
  if (!StationUI::current()) return all;
  Global::basePlayer->getItemTypes().each([&](const Value& type) {
    const UpgradeStatus status(type["id"].number(), *Global::basePlayer, StationUI::current()->stationData);
    Value stars = Value::list();
    for (const UpgradeStatus::Star star : status.row()) stars.push(UpgradeStatus::getStarTexture(star));
    all.add(type["id"].text(), stars);
  });
  return all;
}

}  // namespace

void installUpgrades(Features& features) {
  features.add(stationScreen<UpgradeItemScreenUI>(ScreenId::ITEM_UPGRADE));
  features.add(stationScreen<UpgradeWeaponScreenUI>(ScreenId::WEAPON_UPGRADE));
  features.add(stationScreen<ShipUpgradeScreenUI>(ScreenId::SHIP_UPGRADE));
  features.add(stationScreen<UpgradePartsScreenUI>(ScreenId::UPGRADE_PARTS));
  features.add(ConsoleValue{"stars", describeStars});
  features.add(PopupRow{PopupsEnum::STATION_ACTIVE_PROCESS, [](const Value& showInfo) {
                          PopupManager::open<ActiveUpgradeProcessesPopup>(!showInfo.isNone());
                        }});

  features.add(upgradeSample("upgrades.item", ScreenId::ITEM_UPGRADE, "booster",
                             [](const StationData&) { return ActionConfig::AMMO_ID_B1; }));
  features.add(upgradeSample("upgrades.storage", ScreenId::ITEM_UPGRADE, "STORAGE_HANGAR",
                             [](const StationData&) { return item::kHangar; }));
  features.add(upgradeSample("upgrades.bot", ScreenId::ITEM_UPGRADE, "QUEST_BOTS", sampleBot));
  features.add(upgradeSample("upgrades.weapon", ScreenId::WEAPON_UPGRADE, "weapon", sampleWeapon));
  features.add(upgradeSample("upgrades.ship", ScreenId::SHIP_UPGRADE, "ship", sampleShip));
  features.add(upgradeSample("upgrades.parts", ScreenId::UPGRADE_PARTS, "weapon", sampleWeapon));
  features.add(Sample{"upgrades.running", [] { PopupManager::open(PopupsEnum::STATION_ACTIVE_PROCESS); },
                      Sample::Where::station});
  features.add(Sample{"upgrades.slots-busy",
                      [] { PopupManager::open(PopupsEnum::STATION_ACTIVE_PROCESS, true); },
                      Sample::Where::station});
}

}  // namespace quennary
