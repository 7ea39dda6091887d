#pragma once

#include "display/display_object.h"

namespace quennary {

/// Tells of a new level and of the reward of the day with a banner each, whose emblem then flies into the
/// player's status. Those of levels leave a head there, which opens their window. Announcements decide when
/// they show; of several that wait, the newest of each kind counts. A head that nobody has opened goes with
/// the next sector.
class UILevelUpAlert final : public Container {
 public:
  UILevelUpAlert();

  void showXP(int level);
  void showDP(int level);
  void showShip(int level, int itemTypeId);
  void showWeapon(int level, int itemTypeId);
  void showDailyDp(int itemTypeId);

 private:
  Scope scope_;
};

}  // namespace quennary
