#pragma once

#include "game/windows/ui_window.h"

namespace quennary {

class FactionAlertController;

/// What the three windows of an alert share. Two of them lay a view over a background in a faction's colour.
class AlertWindow : public UIWindow {
 public:
  /// Calls once, when it next closes.
  void whenClosed(std::function<void()> call) { whenClosed_ = std::move(call); }

 protected:
  explicit AlertWindow(const char* scriptName);
  static FactionAlertController& alert();
  /// Lays a model over the background, as `view_`.
  void addView(std::string_view model, int backgroundFaction);
  /// The title and the call to the player's faction.
  void fillHead() const;
  /// Counts down to a moment in "timeleft", and closes the window then.
  void countDownTo(double serverTime);
  void closed() override;

  std::shared_ptr<ClipSprite> view_;

 private:
  std::function<void()> whenClosed_;
};

/// Counts down to the start of the announced alert.
class UINextFactionAlert final : public AlertWindow {
 public:
  UINextFactionAlert() : AlertWindow("alert-next") {}
  void show();

 private:
  void build() override;
};

/// The running alert: its objective, the state of the fight, the reward and the time left.
class UIFactionAlert final : public AlertWindow {
 public:
  UIFactionAlert() : AlertWindow("alert-info") {}
  void show();

 private:
  void build() override;
  void fillFleet() const;
  void fillStandings() const;
};

/// Asks for the reward of a won alert, and shows it when it has been given. Closing it moves the model on.
class UIFactionAlertCollect final : public AlertWindow {
 public:
  UIFactionAlertCollect();
  /// Puts the reward's head among the mission heads if the alert is won; a tap on it calls show().
  void offer();
  void show();
  void close() override;

 private:
  void build() override;
  void dismissed() override;

  bool asking_ = false;
};

}  // namespace quennary
