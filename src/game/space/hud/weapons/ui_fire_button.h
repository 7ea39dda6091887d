#pragma once

#include "game/space/hud/weapons/fire_button.h"
#include "game/windows/ui_element.h"

namespace quennary {

/// The button of one of the two main weapons, at the right edge: the weapon's picture, its ammunition, and a
/// clock that sweeps once for each shot. It slides out and turns red while its weapon is active, and tucks
/// itself away while another is. `existing<UIFireButton>(0)` is the energy weapon's, 1 the missile weapon's.
class UIFireButton final : public UIElementGpu {
 public:
  enum State { STATE_NORMAL = 1, STATE_AUTOFIRE, STATE_COOLING, STATE_BLOCKED };

  explicit UIFireButton(int weaponSlot);

  FireButton controller;

  void setState(State state);
  State state() const { return state_; }
  void setAmmoGrade(int weaponSlot, int grade);
  /// -1 shows no count. Does nothing under the flat rate.
  void updateAmmo(int amount);
  /// Only while the weapon is active.
  void setCoolDown(int milliseconds);
  void setWeaponImage(std::string_view name);
  void clearWeaponImage();
  /// What a press does.
  void toggle();
  void highlight(bool highlighted);

  // No caller in the game.
  DisplayObjectPtr getIcon() const { return ui->part("frame/icon_container"); }

 private:
  std::shared_ptr<FrameClip> cooldownAnimation_;
  State state_ = STATE_NORMAL;
  bool isHighlighted_ = false;
  Scope sliding_;
};

}  // namespace quennary
