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

 private:
  void build() override;
  void refit();
  void dock();

  Scope docking_;
};

}  // namespace quennary
