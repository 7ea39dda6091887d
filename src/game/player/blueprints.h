#pragma once

#include <unordered_map>
#include <vector>

#include "game/player/items.h"
#include "game/player/record.h"

// The server's recipes. Item types are given by their ids, durations in milliseconds unless said otherwise.
namespace quennary {

/// One step of an upgrade: of an item type, or of the class of a ship.
class UpgradeBlueprint : public Record {
 public:
  using Record::Record;

  int getItemTypeId() const { return whole("item_type_id"); }  ///< 0 for a class
  int getLevel() const { return whole("level"); }              ///< that the step leads to
  double getUpgradingTime() const { return data_["upgrading_time"].real() * 1000; }

  /// The improved property: its text key, or the class in lower case. Empty if a step has no second one.
  std::string getType1() const { return kind("type_1"); }
  std::string getType2() const { return kind("type_2"); }
  int getValue1() const { return whole("value_1"); }
  int getValue2() const { return whole("value_2"); }
  bool isPercentValue1() const { return unit("type_1") == "%"; }
  bool isTimeValue1() const { return unit("type_1") == "s"; }

  static constexpr int kParts = 3;  ///< the most kinds of parts that a step takes
  /// By their place from 1; 0 for none.
  int getItem(int place) const { return numbered("item_type_id_", place).number(); }
  int getAmount(int place) const { return numbered("item_amount_", place).number(); }

  // No caller in the game.
  bool isPercentValue2() const { return unit("type_2") == "%"; }

 private:
  // Sent as "kind", "kind:%" or "kind:s".
  std::string kind(std::string_view key) const;
  std::string_view unit(std::string_view key) const;
};

/// All steps of the items in a list, found by item type and level without a search. The first of its kind
/// counts.
class UpgradeBlueprints {
 public:
  UpgradeBlueprints() = default;
  explicit UpgradeBlueprints(const Value& steps);
  UpgradeBlueprint find(int itemTypeId, int level) const;
  /// The step of a class of ships, in any case of letters.
  UpgradeBlueprint find(std::string_view tacticalClass, int level) const;

 private:
  std::unordered_map<int64_t, UpgradeBlueprint> items_;
  Value classes_;
};

/// How an item is made in the factory, as the player information tells it.
struct ProductionBlueprint : Record {
  using Record::Record;
  int id() const { return whole("id"); }
  int itemTypeId() const { return whole("result_item_type_id"); }
  int amount() const { return whole("result_amount"); }  ///< made at once
  int level() const { return whole("level"); }
  /// In seconds; a rented pack halves it.
  double productionTime() const;
  /// The material it takes.
  std::vector<InventoryItem> getItems() const;
};

/// How raw material becomes refined.
struct RefinementBlueprint : Record {
  using Record::Record;
  int getId() const { return whole("id"); }
  int getSourceItemId() const { return whole("raw_material_id"); }
  int getResultItemId() const { return whole("refined_material_id"); }
  double getRefiningRate() const { return whole("refining_rate") / 100.0; }  ///< refined from one raw unit
  int getRefiningMaxVolume() const { return whole("refining_volume"); }      ///< raw units at once
  /// In whole seconds, for so many refined units.
  int getRefiningTime(int units) const { return int(units * data_["refining_time"].real()); }
};

/// What a lock box may hold, and the key cards that open it.
class LockboxBlueprint : public Record {
 public:
  struct Reward {
    int id = 0, minAmount = 0, maxAmount = 0;
  };
  struct Key {
    int id = 0, amount = 0;
  };
  LockboxBlueprint() = default;
  explicit LockboxBlueprint(const Value& data);

  int getBlueprintId() const { return whole("id"); }
  int getId() const { return whole("item_type_id"); }
  const std::vector<Key>& getRequiredKeys() const { return keys_; }
  /// The last reward of the box comes first; beyond the end all is 0.
  int getRewardItemId(size_t place) const { return reward(place).id; }
  int getRewardItemMinAmount(size_t place) const { return reward(place).minAmount; }
  int getRewardItemMaxAmount(size_t place) const { return reward(place).maxAmount; }

  // No caller in the game.
  int getRequiredKeyAmount(int itemTypeId) const;

 private:
  Reward reward(size_t place) const { return place < rewards_.size() ? rewards_[place] : Reward(); }
  std::vector<Key> keys_;
  std::vector<Reward> rewards_;
};

/// A kind of mining bot, and what it does at each level of its upgrade.
struct MiningBotBlueprint : Record {
  using Record::Record;
  int getId() const { return whole("id"); }
  int getRobotItemTypeId() const { return whole("robot_type_id"); }

  // No caller in the game.
  int getCapacityByLevel(int level) const { return numbered("capacity_level_", level).number(); }
  double getDurationByLevel(int level) const { return numbered("time_level_", level).real() * 1000; }
  int getMaxUsages() const { return whole("max_usage"); }
  int getRepairCost() const { return whole("repair_cost"); }
};

/// All kinds of mining bot.
class MiningBotBlueprints {
 public:
  MiningBotBlueprints() = default;
  explicit MiningBotBlueprints(const Value& all) : all_(recordsOf<MiningBotBlueprint>(all)) {}
  MiningBotBlueprint getBlueprint(int robotItemTypeId) const {
    return firstWith(all_, &MiningBotBlueprint::getRobotItemTypeId, robotItemTypeId);
  }
  MiningBotBlueprint getBlueprintById(int id) const {
    return firstWith(all_, &MiningBotBlueprint::getId, id);
  }

  // No caller in the game.
  const std::vector<MiningBotBlueprint>& getBlueprints() const { return all_; }

 private:
  std::vector<MiningBotBlueprint> all_;
};

}  // namespace quennary
