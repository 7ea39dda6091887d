#pragma once

#include "game/station/fitting/fitting_screen.h"

namespace quennary {

/// Every weapon that fits one slot of a ship: the installed one, then those in stock, then all others.
class ShipFittingWeaponsListScreenUI : public FittingScreen {
 public:
  ShipFittingWeaponsListScreenUI();

 private:
  void showWeapons();
  void install(int itemTypeId);

  const int currentSlot_;
  std::shared_ptr<LayoutGroup> entries_;
};

}  // namespace quennary
