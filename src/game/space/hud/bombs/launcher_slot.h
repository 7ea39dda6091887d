#pragma once

#include "game/windows/ui_element.h"

namespace quennary {

/// One slot of the bar at the bottom centre: an icon that rises while it is armed and creeps back into its
/// place while it cools down, a count, and a lamp that is green, orange while cooling, or red when empty.
class LauncherSlot : public UIElementGpu {
 public:
  const int id;

  bool takesPresses() const { return ready_ && hasAmmo_; }
  void setAmmo(int count);
  void activate() { moveIcon(look_.armed, look_.riseSeconds); }
  void deactivate() { moveIcon(look_.rest, 0.5); }

 protected:
  /// Heights of the icon.
  struct Look {
    float rest, armed;
    double riseSeconds;
  };
  LauncherSlot(int slot, Look look);
  void moveIcon(float height, double seconds);
  /// Takes no presses from now on, until a cooldown has ended.
  void beginLaunch();
  void cool(double milliseconds);

  const Look look_;
  const std::shared_ptr<Container> icon_;
  Scope moving_;

 private:
  void showLamps();

  bool hasAmmo_ = true, ready_ = true;
};

/// A slot with a bomb. Its launch flies the icon to the middle of the screen, and the bomb is not seen in the
/// sector before that has ended.
class UIBombLauncherSlot final : public LauncherSlot {
 public:
  UIBombLauncherSlot(int slot, std::string_view iconName, int range);

  const int range;
  bool waitForAction = true;  ///< false while the launch runs

  bool isCooling() const;
  /// The server time at which it can fire again.
  void setCoolDown(double serverTime);
  void fire(double targetRotation);
  /// `aborted`: the server has not confirmed the bomb, and the slot is ready again after a second.
  void startCooldown(bool aborted = false);

  // While a gamepad chooses a slot.
  void activateWithPadOption();
  void deactivateWithPadOption();

 private:
  double cooldown_ = 0;
};

/// A slot with a tower of the alliance. It is ready again a second after its launch.
class UIBuildSlot final : public LauncherSlot {
 public:
  UIBuildSlot(int slot, std::string_view atlas);
  void fire();
};

}  // namespace quennary
