#pragma once

#include "game/windows/ui_window.h"

namespace quennary {

/// What follows the loss of the own ship. Three seconds after the server's statistic it asks for the next
/// ship and shows what the last one has earned; three seconds later a button leads back into space. A member
/// of a fight group sees no screen and is back at once, so that the group doesn't wait.
class UIDeathStatistics final : public UIWindow {
 public:
  UIDeathStatistics();

  void show(const Value& statistic);
  /// Asks for the next ship and returns to space without the screen.
  void respawnPlayer();

 private:
  void build() override;
  void onStatistic(const Value& statistic);
  void onReset(const Value& answer);
  void requestShip();
  void go();

  Value statistic_;
  bool waitsForShip_ = false, leaving_ = false;
  Scope dying_, retry_;
};

}  // namespace quennary
