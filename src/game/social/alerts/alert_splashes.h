#pragma once

#include "game/windows/banners/banner.h"

namespace quennary {

/// Says that an alert has begun, or that a battle fleet has arrived.
class UINewFactionAlert final : public Banner {
 public:
  explicit UINewFactionAlert(int kind);

 private:
  void build() override;

  const int kind_;
};

/// Both factions meet, the winner's emblem shines and the other one breaks. After a victory it flies to the
/// mission heads.
class UIFactionAlertResult final : public Banner {
 public:
  static constexpr char kName[] = "alert-result";

  /// The winner is 0 for a draw. `done` runs once it has left.
  UIFactionAlertResult(int kind, int winningFaction, std::function<void()> done = {});

 private:
  void build() override;
  void leave() override;
  void showWinner();
  bool isOwnVictory() const;

  const int kind_, winner_;
  const std::function<void()> done_;
};

}  // namespace quennary
