#pragma once

#include "display/motion.h"
#include "game/progress/achievements/achievements.h"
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
  using Step = std::function<void()>;
  static constexpr float kPanelEmblem = 40;

  // The card, its star and its reward: achievement_victory.cpp.
  void build() override;
  void place() override;
  void closed() override { step_.reset(); }
  void showCard();
  void landStar();
  void showCardReward();
  void skip();
  /// Fills and shows the credits or the item of a block; the credits with `credits`.
  std::shared_ptr<ClipSprite> showReward(const std::string& block, int credits);
  void countCredits(const std::shared_ptr<ClipSprite>& display, int tick, int ticks, Step done);
  void flyCoin(const DisplayObject& from);
  /// Shows the go button, which then runs `next`, and the share button if there is a title to post.
  void offer(Step next, std::string shared = {}, std::string_view label = "continue_button.name");
  void wireButtons();
  void showStarsOfRank(int count) const;
  Tween tween(std::string_view part, double seconds);
  void after(double seconds, Step step);
  bool isRankUp() const { return newStar() == Achievements::kStarsPerRank; }
  bool unlocks() const { return currentReward_.unlockReward > 0; }
  int newStar() const;
  int rank() const { return numStars_ / Achievements::kStarsPerRank; }
  static std::string rankLabel(int rank);
  static void fillCard(ClipSprite& card, const Achievement& achievement);

  // What follows the card: achievement_victory_sequel.cpp.
  void leaveCard();
  void changeGoal();
  void replaceGoal(const std::string& card, const Achievement& successor);
  void leaveGoals();
  void rankUp();
  void showNewRank();
  void showRankReward();
  /// The unlocked item if there is one, whose share button posts `shared`; else the end.
  void finish(const std::string& shared);
  void showUnlock(const std::string& shared);

  Achievement goal_;
  AchievementReward currentReward_;
  int numStars_ = 0;
  int64_t creditsBefore_ = 0;
  Step next_;
  std::string shared_;
  Scope step_;  // what a skip or the end of the window cancels
};

}  // namespace quennary
