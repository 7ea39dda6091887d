#pragma once

#include "game/windows/ui_window.h"

namespace quennary {

/// The big display of the waves in the middle of the screen: the running wave, the victory or the defeat. The
/// game goes on around it, and it closes with a tap or by itself.
class UIWaveDisplay final : public UIWindow {
 public:
  enum class Panel { nextWave, allWavesCleared, piratesWon };

  UIWaveDisplay();

  void show(Panel panel = Panel::nextWave);
  void showAllWavesCleared() { show(Panel::allWavesCleared); }
  /// Only in a sector where pirates live.
  void showPiratesWon();

 private:
  void build() override;
  Rect contentArea() override;
  void onAllWavesCleared();
  void showEnding(const ClipSprite& panel, const std::string& emblem, const std::string& figure);
  void finish();

  Panel panel_ = Panel::nextWave;
};

}  // namespace quennary
