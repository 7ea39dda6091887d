#pragma once

#include "game/windows/ui_window.h"

namespace quennary {

/// Compares the level that something has just reached with the one before.
class UpgradeComparison : public UIWindow {
 protected:
  UpgradeComparison(std::string windowName, std::string art);
  void showSubject(int itemTypeId, int level);
  /// Fills the pair of values "previous_" + `what` and "new_" + `what`.
  void compare(const std::string& what, const std::string& before, const std::string& now) const;
  void opened() override;
};

/// The flown ship's new level: its cargo space, and the kinds of equipment that it can now carry.
class UIShipUpgrade final : public UpgradeComparison {
 public:
  UIShipUpgrade() : UpgradeComparison("shipupgrade", "UI_NEWSHIPUPGRADE") {}
  void show() { open(); }

 private:
  void build() override;
};

/// The new level of one of the flown ship's guns: damage, critical hits and the look of its shots.
class UIWeaponUpgrade final : public UpgradeComparison {
 public:
  UIWeaponUpgrade() : UpgradeComparison("weaponupgrade", "UI_NEWWEAPONUPGRADE") {}
  void show(int blueprintId) {
    type_ = blueprintId;
    open();
  }

 private:
  void build() override;
  void showShot(const char* holder, const std::string& picture);

  int type_ = 0;
};

}  // namespace quennary
