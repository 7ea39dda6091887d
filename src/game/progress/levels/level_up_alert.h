#pragma once

#include <functional>
#include <vector>

#include "display/display_object.h"

namespace quennary {

class UIMissionHeads;

/// Tells of a new level and of the reward of the day with a banner each, whose emblem then flies into the
/// player's status. Those of levels leave a head there, which opens their window. Announcements decide when
/// they show; of several that wait, the newest of each kind counts. They are seen in the station too, and
/// their heads then wait until the ship is out. A head that nobody has opened goes with the next sector.
class UILevelUpAlert final : public Container {
 public:
  UILevelUpAlert();

  void showXP(int level);
  void showDP(int level);
  void showShip(int level, int itemTypeId);
  void showWeapon(int level, int itemTypeId);
  void showDailyDp(int itemTypeId);

 private:
  /// What a banner does when it ends: `add` its head, now or when the ship is out.
  std::function<void()> withHead(std::function<void(UIMissionHeads& heads)> add);

  std::vector<std::function<void()>> waitingHeads_;
  Scope scope_;
};

}  // namespace quennary
