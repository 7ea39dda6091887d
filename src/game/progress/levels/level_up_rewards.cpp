#include "game/progress/levels/level_up_rewards.h"

#include "game/player/base_player.h"

namespace quennary {

LevelUpRewards::LevelUpRewards(BasePlayer& player) {
  player.informed.connect(scope_,
                          [this](const Value& information) { update(information["leveling_rewards"]); });
}

void LevelUpRewards::update(const Value& entries) {
  rewards_ = recordsOf<LevelUpReward>(entries);
  itemunlockRewards_.clear();
  for (const LevelUpReward& reward : rewards_)
    if (reward.unlockReward() > 0) itemunlockRewards_[reward.unlockReward()] = reward.rank();
}

int LevelUpRewards::getUnlockLevel(int itemTypeId) const {
  const auto found = itemunlockRewards_.find(itemTypeId);
  return found != itemunlockRewards_.end() && found->second > 0 ? found->second : -1;
}

std::vector<LevelUpReward> LevelUpRewards::getLevelRewards(int level) const {
  std::vector<LevelUpReward> found;
  for (const LevelUpReward& reward : rewards_)
    if (level > 0 && reward.rank() == level) found.push_back(reward);
  return found;
}

}  // namespace quennary
