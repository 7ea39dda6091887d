#pragma once

#include <map>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class BasePlayer;

/// The fees that other pilots' transfers have left at the outposts that the player has built, until the
/// player collects them there; a part of the player. It raises TransferEvent::NEW_TRANSFERFEE and
/// FEE_COLLECTED.
class OutpostCollector {
 public:
  explicit OutpostCollector(BasePlayer& player);

  void updateOwnerFeeList(const Value& fees);
  int getCollectableOutpostVolume(int outpost) const;

 private:
  /// False for a fee of another builder.
  bool add(const Value& fee);

  BasePlayer& player_;
  std::map<int, int> outpostVolumes_;
  Scope scope_;
};

}  // namespace quennary
