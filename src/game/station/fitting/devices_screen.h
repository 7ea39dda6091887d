#pragma once

#include "game/station/fitting/fitting_screen.h"

namespace quennary {

struct ItemType;

/// What could go into one booster, bomb, generator or robot slot, without the kinds that the ship has
/// already. Generators and robots are installed from here; boosters and bombs go on to be loaded.
class ShipFittingDevicesListScreenUI : public FittingScreen {
 public:
  ShipFittingDevicesListScreenUI();

 private:
  void showDevices();
  void showRobots();
  bool isActive(const ItemType& device) const;
  void install(const Value& entry);

  const int slot_;
  std::shared_ptr<LayoutGroup> entries_;
};

}  // namespace quennary
