#pragma once

#include "display/motion.h"
#include "game/player/achievement.h"
#include "game/progress/achievements/achievement_rewards.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// A sequence over the whole screen for one collected achievement: its card, the new star of the rank and the
/// reward of that star; then, where they apply, the goal that follows it, the new rank and the item that has
/// been unlocked. The go button skips the first part and leads from each part to the next.
///
/// It expects the achievement to be counted and the reward's credits to be in the balance.
class UIAchievementVictory final : public UIWindow {
 public:
  UIAchievementVictory();
  /// Does nothing for a name that is no achievement.
  void show(std::string_view achievement);

 private:
  void build() override;
  void closed() override { step_.reset(); }
  void showCard();
  void landStar();
  void showCardReward();
  void skip();
  void leaveCard();
  void changeGoal();
  void afterGoals();
  void rankUp();
  void showNewRank();
  void finish();
  void showUnlock();

  void showReward(const std::string& block, bool counted, int ticks, std::function<void()> done);
  void countCredits(const std::shared_ptr<ClipSprite>& display, int tick, int ticks,
                    std::function<void()> done);
  /// Shows the go button, which then runs `next`, and the share button if there is a title to post.
  void offer(std::function<void()> next, std::string shared = {},
             std::string_view label = "continue_button.name");
  void wireButtons();
  Tween tween(std::string_view part, double seconds);
  void after(double seconds, std::function<void()> step);
  bool isRankUp() const;
  int newStar() const;

  Achievement goal_;
  AchievementReward currentReward_;
  int numStars_ = 0;
  int64_t creditsBefore_ = 0;
  std::function<void()> next_;
  std::string shared_;
  Scope step_;  // what a skip or the end of the window cancels
};

}  // namespace quennary
