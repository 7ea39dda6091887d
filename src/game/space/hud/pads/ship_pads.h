#pragma once

#include "game/space/hud/pads/directional_pad.h"

namespace quennary {

class UINavigationPad;

/// For the left thumb: the ship flies where the pad is dragged, the faster the further, and stops when it is
/// let go. It is switched off while the keyboard is locked.
class NavigationPad final : public DirectionalPad {
 public:
  explicit NavigationPad(UINavigationPad& host);
  void init() override;
  void disable() override;

 private:
  void onStart(int step, Point stick) override;
  void onExit() override;
  void onChangeStep(int step) override;
  void onChangeAngle(Point stick) override;

  UINavigationPad& host_;
  Scope scope_;
};

/// For the right thumb: the active weapon fires where the pad is dragged, for as long as it is held. It is
/// switched off while no weapon is active.
class FireDirectionPad final : public DirectionalPad {
 public:
  explicit FireDirectionPad(UINavigationPad& host);
  void init() override;
  void enable() override;
  void disable() override;

 private:
  void onInactive() override;
  void onStart(int step, Point stick) override;
  void onExit() override;
  void onChangeStep(int step) override;
  void onChangeAngle(Point stick) override;

  UINavigationPad& host_;
  Scope ship_;
};

}  // namespace quennary
