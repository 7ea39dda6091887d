#pragma once

#include <memory>

namespace quennary {

class DisplayObject;

enum class RewardKind { credits, xp, dp, solar, item };

/// Rewards of this kind fly into the middle of this icon for as long as it exists. An element of the HUD says
/// so in its constructor: `setRewardTarget(RewardKind::xp, art_->part("icon"))`.
void setRewardTarget(RewardKind kind, const std::shared_ptr<DisplayObject>& icon);
/// None while the HUD has named none.
std::shared_ptr<DisplayObject> rewardTarget(RewardKind kind);

}  // namespace quennary
