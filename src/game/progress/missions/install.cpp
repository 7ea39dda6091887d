#include "game/core/features.h"
#include "game/player/base_player.h"
#include "game/progress/missions/mission_controller.h"

namespace quennary {

void installMissions(Features& features) { features.add(playerPart<MissionController>()); }

}  // namespace quennary
