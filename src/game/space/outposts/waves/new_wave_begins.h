#pragma once

#include "game/windows/ui_element.h"

namespace quennary {

/// Announces the waves of pirates: with the sector's alert, and from the second wave on with a panel that
/// pops up beside the minimap for three seconds.
class UINewWaveBegins final : public UIElementGpu {
 public:
  UINewWaveBegins();

  void show();
  void hide();
  bool isShown() const { return ui->visible; }

  /// Tells the player to destroy the sector's pirate outpost, if one stands.
  static void showPirateHint();

 private:
  void onWaveBegins();

  Scope shown_;
};

}  // namespace quennary
