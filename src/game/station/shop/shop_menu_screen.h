#pragma once

#include "game/station/frame/basic_station_screen.h"

namespace quennary {

/// Puts a title and a line below it between the back button and the balances. Both are language keys.
void addScreenTitle(BasicStationScreen& screen, std::string_view title, std::string_view description = {});

/// The first screen of the station's shop: a tile for each category, which leads to its list.
class ShopMenuScreenUI : public BasicStationScreen {
 public:
  ShopMenuScreenUI();

 private:
  Scope scope_;
};

}  // namespace quennary
