#pragma once

#include "game/station/frame/basic_station_screen.h"

namespace quennary {

/// The player's ships, one on each page, and behind them the next free place of the hangar or the word that
/// there is none. Choosing a ship asks the server; the pages follow its answer.
class HangarScreenUI : public BasicStationScreen {
 public:
  HangarScreenUI();

 private:
  Scope scope_;
};

}  // namespace quennary
