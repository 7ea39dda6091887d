#pragma once

#include <map>
#include <vector>

#include "base/scope.h"
#include "game/player/processes.h"

namespace quennary {

class BasePlayer;

/// Material on its way from the ship to the station, through an outpost; or a free slot for some.
struct MaterialTransferSlot : TimedProcess {
  MaterialTransferSlot() = default;
  explicit MaterialTransferSlot(Value data);

  int getId() const { return data_["id"].number(-1); }  ///< -1 for a free slot
  int getOutPostId() const { return whole("outpost_id"); }
  int getItemTypeId() const { return whole("result_item_type_id"); }
  int getAmount() const { return whole("result_amount"); }
  bool isLocked() const { return data_["locked"].flag(); }  ///< free, but only for those who pay
  bool isCanceled() const { return data_["canceled"].flag(); }
  void cancel() { data_.set("canceled", true); }
  void setComplete();
  bool isTransferRunning() const { return !isComplete(); }
};

/// All transfers of the player's material. They go on wherever the ship is, each outpost has slots of its
/// own, and what has arrived waits in the station to be collected.
class MaterialTransfers {
 public:
  explicit MaterialTransfers(BasePlayer& player);

  void updateProcessList(const Value& processes) { slots_ = recordsOf<MaterialTransferSlot>(processes); }

  /// False for one that isn't known, or was cancelled.
  MaterialTransferSlot getSlotByProcessId(int process) const;
  std::vector<MaterialTransferSlot> getRunningSlots() const;
  /// What runs through an outpost, after the slot that could be used next, if there is one.
  std::vector<MaterialTransferSlot> getSlots(int outpost) const;
  int getNumActiveSlotsInOutpost(int outpost) const;
  /// Amounts by item type.
  std::map<int, int> getArrived() const;
  /// All that takes room in the station, or soon will.
  int getOverallAsteroidCount() const;

 private:
  void listen();
  void finish(const Value& news);

  BasePlayer& player_;
  std::vector<MaterialTransferSlot> slots_;
  Scope scope_;
};

}  // namespace quennary
