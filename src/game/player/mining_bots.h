#pragma once

#include <vector>

#include "base/scope.h"
#include "game/player/processes.h"

namespace quennary {

class BasePlayer;

/// A mining bot on its way. It may come back damaged, and waits for its repair then.
struct MiningBotSlot : TimedProcess {
  using TimedProcess::TimedProcess;
  int getId() const { return whole("id"); }
  int getSlotId() const { return whole("slot_id"); }
  int getBlueprintId() const { return whole("bot_blueprint_id"); }
  int getResultItemTypeId() const { return whole("result_item_type_id"); }
  int getCapacityIncrease() const { return whole("capacity_increase"); }
  bool isDamaged() const { return whole("damaged") == 1; }
  int64_t getDamageTime() const { return time("damaged_time"); }

  /// The planned end stays as it is.
  void setEndTime(int64_t end) { speedUp(end, getTurboTimes()); }
  void increase(int capacityIncrease, int amount) {
    data_.set("capacity_increase", capacityIncrease);
    data_.set("result_amount", amount);
  }
  void damaged(int64_t when) {
    data_.set("damaged", 1);
    data_.set("damaged_time", when);
  }
  void repair() {
    data_.set("damaged", 0);
    data_.set("damaged_time", 0);
  }

  // No caller in the game.
  int getResultAmount() const { return whole("result_amount"); }
  double getDurationAfterDamaged() const;  ///< the time left by the clock; it also logs the frozen time
};

/// The player's mining bots, by the slots from which they were sent. Slots count from 1.
class MiningBotStatus {
 public:
  explicit MiningBotStatus(BasePlayer& player);

  void updateProcesses(const Value& processes) { slots_ = recordsOf<MiningBotSlot>(processes); }
  /// Replaces what the slot held.
  void addProcess(const MiningBotSlot& process);
  void collect(int slot);

  const std::vector<MiningBotSlot>& getSlots() const { return slots_; }
  MiningBotSlot getSlot(int slot) const { return firstWith(slots_, &MiningBotSlot::getSlotId, slot); }
  bool isInUse(int blueprint) const {
    return bool(firstWith(slots_, &MiningBotSlot::getBlueprintId, blueprint));
  }
  int getFreeSlotId() const;  ///< the first one; 0 when all are busy
  /// Those the player can do something with: free, or with a load to collect.
  int getCollectableSlotCount() const;
  int getDamagedSlotCount() const;

 private:
  int slotCount() const;

  BasePlayer& player_;
  std::vector<MiningBotSlot> slots_;
  Scope scope_;
};

}  // namespace quennary
