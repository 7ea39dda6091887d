#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/value.h"

namespace quennary {

/// The reward for a number of collected achievements, or for one achievement by name.
struct AchievementReward {
  AchievementReward() = default;
  explicit AchievementReward(const Value& entry);

  int creditsReward = 0, rank = 0;
  int unlockReward = 0;  ///< an item type; 0 for none
  std::string achievement;
};

/// Stands in for a rank that the server's list has no entry for.
struct AchievementAutoCreditsReward : AchievementReward {
  AchievementAutoCreditsReward() { creditsReward = 200; }
};

/// The server's list of rewards as the achievements read it. Of several entries for one thing the last holds.
class AchievementRewards {
 public:
  void update(const Value& entries);

  /// -1 when no rank opens the item type.
  int getUnlockLevel(int itemTypeId) const;
  AchievementReward getRankReward(int rank) const;

  // No caller in the game.
  std::optional<AchievementReward> getAchievementReward(std::string_view name) const;

 private:
  std::vector<AchievementReward> lastFirst_;
};

}  // namespace quennary
