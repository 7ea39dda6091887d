#include "game/space/effects/reward_targets.h"

namespace quennary {
namespace {

std::weak_ptr<DisplayObject> rewardIcons[5];

}  // namespace

void setRewardTarget(RewardKind kind, const std::shared_ptr<DisplayObject>& icon) {
  rewardIcons[size_t(kind)] = icon;
}

std::shared_ptr<DisplayObject> rewardTarget(RewardKind kind) { return rewardIcons[size_t(kind)].lock(); }

}  // namespace quennary
