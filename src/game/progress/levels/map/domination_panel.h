#pragma once

#include "game/windows/ui_element.h"

namespace quennary {

/// The foot of the map of domination levels: the player's level, and on three tabs the goals of the day, the
/// faction and the alliance. It shows what the player's record holds and asks once for fresh numbers.
class DominationPanel final : public UIElementGpu {
 public:
  DominationPanel();
  /// Takes its place at the bottom of a screen of this size and returns the height that is left above it.
  float standOn(Point screen);

 private:
  enum class Tab { personal = 1, faction, alliance };

  void showLevel();
  void showTab();
  void showPersonalDp();
  void showSharedGoal(const std::string& group);
  void showTimeLeft();

  Tab tab_ = Tab::personal;
  std::shared_ptr<ClipSprite> view_;
  double endTime_ = 0;
};

}  // namespace quennary
