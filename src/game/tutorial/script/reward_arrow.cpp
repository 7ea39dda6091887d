#include "game/tutorial/script/reward_arrow.h"

#include <utility>

#include "game/progress/missions/heads/mission_heads.h"
#include "game/tutorial/script/entity_guide.h"

namespace quennary {

void RewardArrow::point() {
  UIMissionHeads* const heads = UIMissionHeads::current();
  if (!heads) return;
  // The heads remove their arrow when one of them is pressed.
  const bool level = heads->getLevelUpUI() != nullptr;
  const std::optional<bool> wanted = EntityGuide::isHudCovered() ? std::nullopt : std::optional(level);
  if (std::exchange(pointsAtLevel_, wanted) == wanted || !wanted) return;
  if (level)
    heads->showLevelUpArrow();
  else
    heads->showTutorialArrowOnHead();
}

void RewardArrow::hide() {
  if (!std::exchange(pointsAtLevel_, std::nullopt)) return;
  if (UIMissionHeads* const heads = UIMissionHeads::current()) heads->hideArrow();
}

}  // namespace quennary
