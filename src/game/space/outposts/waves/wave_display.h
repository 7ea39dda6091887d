#pragma once

#include "game/windows/ui_window.h"

namespace quennary {

/// The running wave, or how the waves have ended. The game goes on around it, and it closes with a tap or by
/// itself.
class UIWaveDisplay final : public UIWindow {
 public:
  UIWaveDisplay();

  void show() { show(Panel::running); }
  void showAllWavesCleared() { show(Panel::cleared); }
  void showPiratesWon() { show(Panel::lost); }

 private:
  enum class Panel { running, cleared, lost };

  void show(Panel panel);
  void build() override;
  void showWave();
  void showEnding();
  void finish();
  void onAllWavesCleared();

  Panel panel_ = Panel::running;
};

}  // namespace quennary
