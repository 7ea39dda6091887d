#pragma once

#include "game/windows/ui_element.h"

namespace quennary {

/// The base of what groups show at the top of the HUD. It is empty until it is shown, builds its art anew
/// each time, and goes when the login ends.
class GroupOverlay : public UIElementGpu {
 public:
  explicit GroupOverlay(const char* scriptName);
  void hide();
  bool isShown() const { return ui != nullptr; }

 protected:
  /// In place of what was shown; it pops in and takes no touches.
  void showArt(std::string_view model);
  void popIn();

  Scope whileShown_;
};

}  // namespace quennary
