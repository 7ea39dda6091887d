#pragma once

#include "game/windows/ui_window.h"

namespace quennary {

/// For a member who is back home while the group flies on: leave it, dock and rejoin it afterwards, or jump
/// back at once. It closes only by one of these, or when the group decides something else.
class UIGroupOptionsDialog final : public UIWindow {
 public:
  UIGroupOptionsDialog();
  void show();

 private:
  void build() override;
};

}  // namespace quennary
