#pragma once

#include <functional>
#include <set>
#include <string>

#include "base/value.h"
#include "display/display_object.h"

namespace quennary {

/// Tells of a new level and of the reward of the day with a banner each, whose emblem then flies into the
/// player's status. Those of levels leave a head there, which opens their window. Announcements decide when
/// they show; of several that wait, the newest of each kind counts. They are seen in the station too, and
/// their heads then wait until the ship is out. A head that nobody has opened comes back with the next login.
class UILevelUpAlert final : public Container {
 public:
  UILevelUpAlert();

  void showXP(int level);
  void showDP(int level);
  void showShip(int level, int itemTypeId);
  void showWeapon(int level, int itemTypeId);
  void showDailyDp(int itemTypeId);

 private:
  /// What a banner leaves behind.
  std::function<void()> withHead(const std::string& kind, int level, int itemTypeId = 0);
  static void remember(std::string_view kind, const Value& head);
  void addHeads();

  std::set<std::string> shown_;  // kinds whose head is there
  Scope scope_;
};

}  // namespace quennary
