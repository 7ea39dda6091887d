#pragma once

#include "game/station/hangar/info/overview_screen.h"

namespace quennary {

class InfoSection;
class InfoTiles;
class UpgradeBlueprint;
class UpgradeShipProgressBarFieldUI;
class UpgradeWeaponValueFieldUI;
class WeaponType;

/// The info page of a weapon or a bomb: its stats at the player's level and at the highest, its special
/// effect, and the ships that it fits. It opens at `transitionData.weaponItemTypeId`, or else at the weapon
/// that was shown last, and browses through all guns and launchers, or through all bombs.
class WeaponOverviewScreenUI : public OverviewScreen {
 public:
  WeaponOverviewScreenUI();

  void onTransitionStartHandler() override { cutHistory(); }

 private:
  std::shared_ptr<InfoPage> buildPage(float width) override;
  void fillPage(InfoPage& page) override;
  void showStandard(const WeaponType& weapon, int level);
  void showNuclear(const WeaponType& weapon, int level);
  void showSpecial(const UpgradeBlueprint& upgrade);
  /// Keeps a walk between the info pages from making the way back ever longer.
  void cutHistory();

  bool isNuclear_ = false;
  std::shared_ptr<InfoSection> stats_;
  std::shared_ptr<UpgradeShipProgressBarFieldUI> power_, fireSpeed_, dps_;
  std::shared_ptr<UpgradeWeaponValueFieldUI> ammo_, range_, special_;
  std::shared_ptr<InfoTiles> ships_;
};

}  // namespace quennary
