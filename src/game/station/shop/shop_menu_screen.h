#pragma once

#include "game/station/frame/basic_station_screen.h"

namespace quennary {

/// The first screen of the station's shop: a tile for each category, which leads to its list.
class ShopMenuScreenUI : public BasicStationScreen {
 public:
  ShopMenuScreenUI();

 private:
  Scope scope_;
};

}  // namespace quennary
