#pragma once

#include "game/windows/ui_element.h"

namespace quennary {

/// The button in space that fills the screen with the game and gives the window back; touch devices have
/// none. It is an element of the HUD, so it goes with that in the station and lies below jumps and windows.
class UIFullscreen final : public UIElementGpu {
 public:
  UIFullscreen();
  static bool isOffered();
  static bool isFullscreen();
  static void toggleFullscreen();
};

}  // namespace quennary
