#pragma once

#include "game/windows/ui_window.h"

namespace quennary {

/// The running wave in the middle of the screen. The game goes on around it, and it closes with a tap or by
/// itself. How the waves have ended is told by a banner.
class UIWaveDisplay final : public UIWindow {
 public:
  UIWaveDisplay();

  void show() { open(); }
  static void showAllWavesCleared();
  static void showPiratesWon();

 private:
  void build() override;
  void onAllWavesCleared();
};

}  // namespace quennary
