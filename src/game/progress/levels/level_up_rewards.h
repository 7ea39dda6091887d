#pragma once

#include <map>
#include <vector>

#include "base/scope.h"
#include "game/player/record.h"

namespace quennary {

class BasePlayer;

/// One thing that an experience level brings.
struct LevelUpReward : Record {
  using Record::Record;
  int rank() const { return whole("rank"); }  ///< the level; 0 for none
  int creditsReward() const { return whole("reward_credits"); }
  int unlockReward() const { return whole("reward_unlock_item_id"); }  ///< an item type; 0 for none
};

/// What the experience levels bring, as the last login has told it: `player.part<LevelUpRewards>()`.
class LevelUpRewards {
 public:
  explicit LevelUpRewards(BasePlayer& player);

  /// The level that opens an item type; -1 for one that is never locked.
  int getUnlockLevel(int itemTypeId) const;
  /// In the server's order; empty for a level that brings nothing.
  std::vector<LevelUpReward> getLevelRewards(int level) const;

 private:
  void update(const Value& entries);

  std::vector<LevelUpReward> rewards_;
  std::map<int, int> itemunlockRewards_;
  Scope scope_;
};

}  // namespace quennary
