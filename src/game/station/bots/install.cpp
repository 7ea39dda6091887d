#include "game/core/features.h"
#include "game/station/bots/bots_screen.h"
#include "game/station/bots/select_screen.h"

namespace quennary {

void installMiningBots(Features& features) {
  features.add(stationScreen<MainMiningBotsUI>(ScreenId::MINING_BOTS));
  features.add(stationScreen<SelectMiningBotsUI>(ScreenId::MINING_BOTS_SELECT));
  features.add(stationSample("bots.slots", ScreenId::MINING_BOTS));
  features.add(stationSample("bots.select", ScreenId::MINING_BOTS_SELECT));
}

}  // namespace quennary
