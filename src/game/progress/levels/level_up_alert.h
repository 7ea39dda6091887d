#pragma once

#include <functional>

#include "display/display_object.h"

namespace quennary {

/// Tells of a new level and of the reward of the day with a banner each, whose emblem then flies into the
/// player's status. The last one of those of levels leaves a head there, which opens its window.
/// Announcements decide when they show; of several that wait, the newest of each kind counts. They are seen
/// in the station too, and their head then waits until the ship is out.
class UILevelUpAlert final : public Container {
 public:
  UILevelUpAlert();

  void showXP(int level);
  void showDP(int level);
  void showShip(int level, int itemTypeId);
  void showWeapon(int level, int itemTypeId);
  void showDailyDp(int itemTypeId);

 private:
  std::function<void()> withHead(std::function<void()> addHead);

  std::function<void()> waitingHead_;
  Scope scope_;
};

}  // namespace quennary
