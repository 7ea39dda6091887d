#pragma once

#include "game/windows/ui_window.h"

namespace quennary {

/// For a member who is back home while the group flies on: leave it, dock and rejoin it afterwards, or jump
/// back at once. It closes only by one of these, or when the group decides something else.
class UIGroupOptionsDialog final : public UIWindow {
 public:
  UIGroupOptionsDialog();
  /// Opens it if the player is in that situation. One who came home to refit is docked without a question.
  void show();
  /// Whether the player has only come to refit, and goes back to the group then.
  bool isRefitting() const;

 private:
  void build() override;
  void refit();
  void dock();

  bool lostShip_ = false;         // which is why the player is home
  bool nextOpenJump = false;      // gears up at home, and isn't back in space yet
  bool blockNextOpening = false;  // on the way from the station to the gate
  Scope refit_;                   // the flight to the station, which ends when the player steers
  Scope docking_;
};

}  // namespace quennary
