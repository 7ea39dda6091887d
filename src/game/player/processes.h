#pragma once

#include "game/player/record.h"

namespace quennary {

/// Work that goes on at the server and is done at some moment of its time. Speed-ups bring the end nearer,
/// while views draw the progress against the end that was planned without them.
struct TimedProcess : Record {
  using Record::Record;

  int64_t getStartTime() const { return time("start_time"); }
  int64_t getEndTime() const { return time("end_time"); }
  int64_t getBaseEndTime() const;                               ///< the planned one
  int getTurboTimes() const { return whole("speedup_times"); }  ///< speed-ups so far
  int getTurboPrice() const { return whole("turbo_price"); }    ///< of the next one, in solar
  bool isComplete() const { return getRemainingTime() <= 0; }
  double getRemainingTime() const;                                          ///< in milliseconds
  double getProgress() const { return getProgress(double(getEndTime())); }  ///< from 0 to 1
  double getProgress(double end) const;                                     ///< if it ended then

  /// With the new end, and the count that the server tells.
  void speedUp(int64_t endTime, int times);
  void speedUp(int64_t endTime) { speedUp(endTime, getTurboTimes() + 1); }

 protected:
  /// The end if everything had taken so many times as long.
  int64_t endAfter(int times) const;
  void setBaseEndTime(int64_t end);
};

/// An item type, or the class of a ship, on its way to the next level.
struct UpgradeProcess : TimedProcess {
  using TimedProcess::TimedProcess;
  int getItemTypeId() const { return whole("item_type_id"); }  ///< 0 for a class
  std::string getCategory() const { return text("category"); }
  int getLevel() const { return whole("level"); }
};

/// A slot of the factory at work.
struct ProductionSlot : TimedProcess {
  using TimedProcess::TimedProcess;
  int slotId() const { return whole("slot_id"); }
  int itemTypeId() const { return whole("result_item_type_id"); }
  int amount() const { return whole("result_amount"); }
};

/// A slot of the refinery at work.
struct RefinementSlot : ProductionSlot {
  using ProductionSlot::ProductionSlot;
  int sourceItemTypeId() const { return whole("source_item_type_id"); }
  int yieldIncrease() const { return whole("yield_increase"); }  ///< how often it was bought
  void increaseYield(int amount) {
    data_.set("yield_increase", yieldIncrease() + 1);
    data_.set("result_amount", amount);
  }
};

/// The shield of a ship being recharged, or its full strength being restored.
struct ShieldProcess : TimedProcess {
  using TimedProcess::TimedProcess;
  int getId() const { return whole("id"); }
  int getShipId() const { return whole("ship_id"); }
};
using RechargeProcess = ShieldProcess;
using RestoreProcess = ShieldProcess;

}  // namespace quennary
