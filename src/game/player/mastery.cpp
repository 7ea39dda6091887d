#include "game/player/mastery.h"

#include "game/formats/words.h"
#include "game/global.h"
#include "game/player/base_player.h"

namespace quennary {
namespace {

constexpr int kStarterShip = 1;

const std::string& categoryOf(int itemTypeId) {
  return Global::getBasePlayer()->getItemType(itemTypeId).mainCategory;
}

}  // namespace

void MasteryLevelingStatus::update(const Value& ships, const Value& weapons, const Value& items,
                                   const Value& processes) {
  updateShipsLeveling(ships);
  for (const Value* list : {&weapons, &items})
    list->each(
        [this](const Value& entry) { levels_[entry["item_type_id"].number()] = entry["level"].number(); });
  updateUpgradeProcesses(processes);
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

void MasteryLevelingStatus::updateUpgradeProcesses(const Value& processes) {
  processes_.clear();
  processes.each([this](const Value& process) { addProcess(process); });
}

int MasteryLevelingStatus::placeOf(int itemTypeId, std::string_view tacticalClass) const {
  for (size_t i = 0; i < processes_.size(); ++i)
    if (processes_[i].getItemTypeId() == itemTypeId &&
        (itemTypeId != 0 || lowerCase(processes_[i].getCategory()) == lowerCase(tacticalClass)))
      return int(i);
  return -1;
}

void MasteryLevelingStatus::addProcess(const Value& process) {
  removeProcess(process);
  processes_.emplace_back(process);
}

void MasteryLevelingStatus::removeProcess(const Value& process) {
  const int place = placeOf(process["item_type_id"].number(), process["category"].view());
  if (place >= 0) processes_.erase(processes_.begin() + place);
}

bool MasteryLevelingStatus::completeUpgradeProcess(const Value& process) {
  const int itemTypeId = process["item_type_id"].number(), turboTimes = process["speedup_times"].number();
  const int place = placeOf(itemTypeId, process["category"].view());
  const bool spedUp = place >= 0 && processes_[size_t(place)].getTurboTimes() < turboTimes;
  if (spedUp) processes_[size_t(place)].speedUp(process["end_time"].integer(), turboTimes);
  if (itemTypeId != 0) upgradeItem(itemTypeId, process["level"].number());
  return spedUp;
}

void MasteryLevelingStatus::turboUpgrade(int itemTypeId, int64_t endTime, int turboTimes) {
  const int place = placeOf(itemTypeId, {});
  if (place >= 0) processes_[size_t(place)].speedUp(endTime, turboTimes);
}

void MasteryLevelingStatus::turboUpgradeTacticalClass(std::string_view tacticalClass, int64_t endTime,
                                                      int turboTimes) {
  const int place = placeOf(0, tacticalClass);
  if (place >= 0) processes_[size_t(place)].speedUp(endTime, turboTimes);
}

UpgradeProcess MasteryLevelingStatus::getProcess(int itemTypeId) const {
  const int place = placeOf(itemTypeId, {});
  return place < 0 ? UpgradeProcess() : processes_[size_t(place)];
}

UpgradeProcess MasteryLevelingStatus::getShipUpgradeProcessByTacticalClass(
    std::string_view tacticalClass) const {
  const int place = placeOf(0, tacticalClass);
  return place < 0 ? UpgradeProcess() : processes_[size_t(place)];
}

void MasteryLevelingStatus::upgradeItem(int itemTypeId, int level) {
  if (itemTypeId != kStarterShip && categoryOf(itemTypeId) == "ship") return;
  int& mine = levels_[itemTypeId];
  mine = level > 0 ? level : mine + 1;
}

void MasteryLevelingStatus::upgradeTacticalClass(int itemTypeId, int level, int tacticalClassLevel) {
  levels_[itemTypeId] = level;
  classLevels_[itemTypeId] = tacticalClassLevel;
}

int MasteryLevelingStatus::getShipLevel(int itemTypeId) const {
  return itemTypeId == kStarterShip ? getTacticalClassLevel(itemTypeId) : getItemLevel(itemTypeId);
}

}  // namespace quennary
