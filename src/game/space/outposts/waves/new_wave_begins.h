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

  /// Where a pirate outpost stands: tells the player what his mission or his group wants there, and orders
  /// nobody to attack it who has come for something else.
  static void showPirateHint();

 private:
  void onWaveBegins();

  Scope shown_;
};

}  // namespace quennary
