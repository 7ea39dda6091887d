#include "game/core/features.h"
#include "game/player/base_player.h"
#include "game/progress/levels/level_up_rewards.h"

namespace quennary {

void installLevels(Features& features) { features.add(playerPart<LevelUpRewards>()); }

}  // namespace quennary
