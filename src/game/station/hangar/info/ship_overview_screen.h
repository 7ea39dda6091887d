#pragma once

#include "game/station/hangar/info/overview_screen.h"

namespace quennary {

class InfoSection;
class InfoTiles;
class UpgradeShipProgressBarFieldUI;
class UpgradeWeaponValueFieldUI;

/// The info page of a type of ship: its shield and speed against the best there are, its slots, and the
/// weapons and bombs that fit it. It opens at `transitionData.overviewShipTypeId`, or else at the type that
/// was shown last, and browses through all types.
class ShipOverviewScreenUI : public OverviewScreen {
 public:
  ShipOverviewScreenUI();

 private:
  std::shared_ptr<InfoPage> buildPage(float width) override;
  void fillPage(InfoPage& page) override;
  std::shared_ptr<InfoTiles> addTiles(InfoPage& page, Name named, std::string_view key);

  std::shared_ptr<InfoSection> stats_;
  std::shared_ptr<UpgradeShipProgressBarFieldUI> shield_, speed_;
  std::vector<std::shared_ptr<UpgradeWeaponValueFieldUI>> counters_;
  std::shared_ptr<InfoTiles> weapons_, nuclears_;
};

}  // namespace quennary
