#pragma once

#include <functional>

#include "game/windows/ui_window.h"

namespace quennary {

/// A splash in the middle of the screen that takes no touches and closes by itself.
class AlertSplash : public UIWindow {
 public:
  DisplayObject* hit(Point) override { return nullptr; }

 protected:
  AlertSplash(const char* scriptName, const char* art, const char* atlas);
  /// Shrinks it into a point after `delay` seconds, closes it and calls back.
  void leave(double seconds, double delay, Curve ease, Point towards = {});

  std::function<void()> callback_;
};

/// Says that an alert has begun, or that a battle fleet has arrived.
class UINewFactionAlert final : public AlertSplash {
 public:
  UINewFactionAlert();
  /// Ignored, with its callback, while the splash shows.
  void show(int kind, std::function<void()> callback = {});

 private:
  void build() override;

  int kind_ = 0;
};

/// The two emblems meet and the winner's grows. After a victory the splash flies to the mission heads.
class UIFactionAlertResult final : public AlertSplash {
 public:
  UIFactionAlertResult();
  /// The winner is 0 for a draw.
  void show(int kind, int winningFaction, std::function<void()> callback = {});

 private:
  void build() override;
  void showWinner();
  void showWinnerText();
  void burst();

  int kind_ = 0, winner_ = 0;
};

}  // namespace quennary
