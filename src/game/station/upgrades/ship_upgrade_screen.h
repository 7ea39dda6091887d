#pragma once

#include "game/player/ship_blueprint.h"
#include "game/station/upgrades/upgrade_screen.h"

namespace quennary {

/// The upgrade of a ship's tactical class. Each size of ship has five of the class's levels; every one of
/// them adds cargo space and opens a kind of slot.
class ShipUpgradeScreenUI : public UpgradeScreen {
 public:
  ShipUpgradeScreenUI();

  /// The texture of a class type; empty for an unknown one.
  static std::string_view getShipRoleImage(int classType);

 private:
  DisplayObjectPtr createLevel(const UpgradeStatus& status) override;
  DisplayObjectPtr createRegularLayout(const UpgradeStatus& status) override;
  void prepareParts() override;

  DisplayObjectPtr createSlots(int level) const;

  ShipBlueprint blueprint_;
};

}  // namespace quennary
