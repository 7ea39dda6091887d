#pragma once

#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/scope.h"
#include "game/player/processes.h"
#include "rules/fitting.h"

namespace quennary {

class BasePlayer;

/// How far the player has brought each type of ship, weapon and item, and the upgrades that are under way.
/// Ships are upgraded by their tactical class, all of one class together.
class MasteryLevelingStatus {
 public:
  static constexpr int MAX_UPGRADE_PROCESSES = kFreeUpgradeSlots;  ///< at once, without an extra slot

  explicit MasteryLevelingStatus(BasePlayer& player);

  /// From the player information. Levels that a list leaves out stay; processes are replaced.
  void update(const Value& information);
  void updateShipsLeveling(const Value& ships);
  /// Leaves out what isn't a weapon.
  void updateWeaponsLeveling(const Value& weapons);
  void updateUpgradeProcesses(const Value& processes) { processes_ = recordsOf<UpgradeProcess>(processes); }

  // What the player's upgrades are doing, from the records that the server sends of them.
  void addProcess(const Value& process);
  void removeProcess(const Value& process);
  /// Takes over the level that was reached. True if a process was still under way and has been sped up.
  bool completeUpgradeProcess(const Value& process);
  void turboUpgrade(int itemTypeId, int64_t endTime, int turboTimes);
  void turboUpgradeTacticalClass(std::string_view tacticalClass, int64_t endTime, int turboTimes);
  const std::vector<UpgradeProcess>& getProcesses() const { return processes_; }
  int getNumUpgradeProcesses() const { return int(processes_.size()); }
  UpgradeProcess getProcess(int itemTypeId) const { return processOf(itemTypeId, {}); }
  UpgradeProcess getShipUpgradeProcessByTacticalClass(std::string_view tacticalClass) const {
    return processOf(0, tacticalClass);
  }

  /// Sets the level, or adds one. Ships other than the starter take their level from their class.
  void upgradeItem(int itemTypeId, int level = 0);
  void upgradeTacticalClass(int itemTypeId, int level, int tacticalClassLevel);

  int getItemLevel(int itemTypeId) const { return levelIn(levels_, itemTypeId); }
  /// The highest level that the station offers; 0 until the player has been there.
  int getMaxLevel(int itemTypeId) const { return levelIn(highest_, itemTypeId); }
  int getWeaponLevel(int itemTypeId) const { return getItemLevel(itemTypeId); }
  int getShipLevel(int itemTypeId) const;
  int getTacticalClassLevel(int itemTypeId) const { return levelIn(classLevels_, itemTypeId); }

  // No caller in the game.
  uint32_t getItemLevelColor(int itemTypeId) const;

 private:
  using Levels = std::unordered_map<int, int>;
  static int levelIn(const Levels& levels, int itemTypeId) {
    const auto found = levels.find(itemTypeId);
    return found == levels.end() ? 0 : found->second;
  }
  /// Of the class when the id is 0.
  UpgradeProcess processOf(int itemTypeId, std::string_view tacticalClass) const;
  const std::string& categoryOf(int itemTypeId) const;

  BasePlayer& player_;
  Levels levels_, classLevels_, highest_;
  std::vector<UpgradeProcess> processes_;
  Scope scope_;
};

}  // namespace quennary
