#include "game/core/features.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"

namespace quennary {

void installAchievements(Features& features) { features.add(playerPart<Achievements>()); }

}  // namespace quennary
