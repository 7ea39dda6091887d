#pragma once

#include "game/station/fitting/fitting_screen.h"

namespace quennary {

/// Chooses the grades that a ship's energy weapon and its launcher fire, side by side, and leads to the
/// restocking of the two grades of each that have to be loaded.
class ShipFittingAmmoScreenUI : public FittingScreen {
 public:
  ShipFittingAmmoScreenUI();
};

}  // namespace quennary
