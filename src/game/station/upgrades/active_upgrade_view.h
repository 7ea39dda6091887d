#pragma once

#include "game/station/frame/widgets/countdown_row.h"

namespace quennary {

/// The running upgrade of an item type, or of a ship's class; empty when there is none.
UpgradeProcess upgradeProcessOf(int itemTypeId);

/// The time, bar and speed-up button of one upgrade. The button asks, pays and waits for the server.
class UpgradeCountdown : public CountdownRow {
 public:
  /// While it runs the bar has this title. `solarFirst` tells what solar is missing before it asks.
  UpgradeCountdown(int itemTypeId, float width, std::string title, bool solarFirst = false);

  Signal<> speedUpSent;

 private:
  void speedUp();
  void showState();

  const int itemTypeId_;
  const UpgradeProcess upgradeProcess_;
  const std::string runningTitle_;
  const bool solarFirst_;
  Scope speeding_;
};

/// Stands in the place of an upgrade screen's values while the upgrade runs.
class ActiveUpgradeView : public LayoutGroup {
 public:
  explicit ActiveUpgradeView(int itemTypeId);
};

}  // namespace quennary
