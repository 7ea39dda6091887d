#include "game/player/mastery.h"

#include "base/words.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "rules/items.h"

namespace quennary {

MasteryLevelingStatus::MasteryLevelingStatus(BasePlayer& player) : player_(player) {
  player.informed.connect(scope_, [this](const Value& information) { update(information); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    levels_.clear();
    classLevels_.clear();
    highest_.clear();
    processes_.clear();
  });
  Global::server->addExtensionListener(scope_, "onEnterStation", [this](const Value& station) {
    station["upgrade_blueprints"].each(
        [this](const Value& step) { highest_[step["item_type_id"].number()] = step["level"].number(); });
  });
  // Also in space, where the size of the storage decides what a docking ship drops.
  Global::server->addExtensionListener(scope_, "onUpgradeFinished", [this](const Value& news) {
    removeProcess(news["process"]);
    updateShipsLeveling(news["ship_leveling_status"]);
    completeUpgradeProcess(news["process"]);
  });
}

const std::string& MasteryLevelingStatus::categoryOf(int itemTypeId) const {
  return player_.getItemType(itemTypeId).mainCategory;
}

void MasteryLevelingStatus::update(const Value& information) {
  updateShipsLeveling(information["ship_leveling_status"]);
  for (const char* list : {"weapon_leveling_status", "upgrade_statuses"})
    information[list].each(
        [this](const Value& entry) { levels_[entry["item_type_id"].number()] = entry["level"].number(); });
  updateUpgradeProcesses(information["upgrade_processes"]);
}

void MasteryLevelingStatus::updateShipsLeveling(const Value& ships) {
  ships.each([this](const Value& ship) {
    upgradeTacticalClass(ship["item_type_id"].number(), ship["level"].number(),
                         ship["tactical_class_level"].number());
  });
}

void MasteryLevelingStatus::updateWeaponsLeveling(const Value& weapons) {
  weapons.each([this](const Value& weapon) {
    const int id = weapon["item_type_id"].number();
    if (categoryOf(id) == "weapon") levels_[id] = weapon["level"].number();
  });
}

UpgradeProcess MasteryLevelingStatus::processOf(int itemTypeId, std::string_view tacticalClass) const {
  for (const UpgradeProcess& process : processes_)
    if (process.getItemTypeId() == itemTypeId &&
        (itemTypeId != 0 || lowerCase(process.getCategory()) == lowerCase(tacticalClass)))
      return process;
  return {};
}

void MasteryLevelingStatus::addProcess(const Value& process) {
  removeProcess(process);
  processes_.emplace_back(process);
}

void MasteryLevelingStatus::removeProcess(const Value& process) {
  const UpgradeProcess old = processOf(process["item_type_id"].number(), process["category"].view());
  std::erase_if(processes_, [&](const UpgradeProcess& one) { return one.getData().same(old.getData()); });
}

bool MasteryLevelingStatus::completeUpgradeProcess(const Value& process) {
  const int itemTypeId = process["item_type_id"].number(), turboTimes = process["speedup_times"].number();
  UpgradeProcess running = processOf(itemTypeId, process["category"].view());
  const bool spedUp = running && running.getTurboTimes() < turboTimes;
  if (spedUp) running.speedUp(process["end_time"].integer(), turboTimes);
  if (itemTypeId != 0) upgradeItem(itemTypeId, process["level"].number());
  return spedUp;
}

void MasteryLevelingStatus::turboUpgrade(int itemTypeId, int64_t endTime, int turboTimes) {
  if (UpgradeProcess running = getProcess(itemTypeId)) running.speedUp(endTime, turboTimes);
}

void MasteryLevelingStatus::turboUpgradeTacticalClass(std::string_view tacticalClass, int64_t endTime,
                                                      int turboTimes) {
  if (UpgradeProcess running = getShipUpgradeProcessByTacticalClass(tacticalClass))
    running.speedUp(endTime, turboTimes);
}

void MasteryLevelingStatus::upgradeItem(int itemTypeId, int level) {
  if (itemTypeId != item::kStarterShip && categoryOf(itemTypeId) == "ship") return;
  int& mine = levels_[itemTypeId];
  mine = level > 0 ? level : mine + 1;
}

void MasteryLevelingStatus::upgradeTacticalClass(int itemTypeId, int level, int tacticalClassLevel) {
  levels_[itemTypeId] = level;
  classLevels_[itemTypeId] = tacticalClassLevel;
}

uint32_t MasteryLevelingStatus::getItemLevelColor(int itemTypeId) const {
  constexpr uint32_t kColors[] = {0x00FF00, 0xFFAA00, 0xFFFF00, 0xFF0000};
  const int level = getItemLevel(itemTypeId);
  return kColors[level > 0 && level < 4 ? level : 0];
}

int MasteryLevelingStatus::getShipLevel(int itemTypeId) const {
  return itemTypeId == item::kStarterShip ? getTacticalClassLevel(itemTypeId) : getItemLevel(itemTypeId);
}

}  // namespace quennary
