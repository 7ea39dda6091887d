#pragma once

#include "controls/layout_group.h"
#include "game/station/hangar/widgets/upgrade_status.h"

namespace quennary {

/// Children side by side, in the order in which they were added. A negative gap lets them overlap.
class HorizontalContainer : public LayoutGroup {
 public:
  explicit HorizontalContainer(float gap = 0, bool isVerticalAligned = false)
      : LayoutGroup(row(gap, {}, isVerticalAligned ? Vertical::middle : Vertical::top)) {}
};

/// The bare stars of a status, small or big, for cells and tiles. A blue star spins.
std::shared_ptr<HorizontalContainer> starRow(const UpgradeStatus& status, bool big = false, float gap = 1);

/// A row of big stars on a strip, 330 x 56 for a ship and 180 x 56 for any other item. That of a ship follows
/// the levels of the ships by itself; any other is redrawn by its owner.
class ShipStars : public LayoutGroup {
 public:
  explicit ShipStars(bool isShip = true);

  void setData(int itemTypeId, const BasePlayer& player, StationData& model);
  /// Draws a fresh status of the item type that setData() has bound.
  void update();
  void setUpgradeStatus(const UpgradeStatus& status);
  /// Leaves the strip.
  void clear();

  // No caller in the game.
  void toggleStars(bool shown);

 private:
  const bool isShip_;
  bool shown_ = true;
  int itemTypeId_ = 0;
  const BasePlayer* player_ = nullptr;
  StationData* model_ = nullptr;
  DisplayObjectPtr stars_;
  Scope following_;
};

}  // namespace quennary
