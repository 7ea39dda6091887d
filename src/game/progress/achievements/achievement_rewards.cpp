#include "game/progress/achievements/achievement_rewards.h"

#include "game/player/record.h"

namespace quennary {

AchievementReward::AchievementReward(const Value& entry)
    : creditsReward(entry["reward_credits"].number()),
      rank(entry["rank"].number()),
      unlockReward(entry["reward_unlock_item_id"].number()),
      achievement(entry["achievement_name"].text()) {}

void AchievementRewards::update(const Value& entries) {
  lastFirst_ = recordsOf<AchievementReward>(entries);
  std::ranges::reverse(lastFirst_);
}

int AchievementRewards::getUnlockLevel(int itemTypeId) const {
  const int rank = firstWith(lastFirst_, &AchievementReward::unlockReward, itemTypeId).rank;
  return itemTypeId > 0 && rank > 0 ? rank : -1;
}

AchievementReward AchievementRewards::getRankReward(int rank) const {
  const AchievementReward reward = firstWith(lastFirst_, &AchievementReward::rank, rank);
  return reward.rank > 0 ? reward : AchievementAutoCreditsReward();
}

std::optional<AchievementReward> AchievementRewards::getAchievementReward(std::string_view name) const {
  for (const AchievementReward& reward : lastFirst_)
    if (reward.rank <= 0 && !name.empty() && reward.achievement == name) return reward;
  return std::nullopt;
}

}  // namespace quennary
