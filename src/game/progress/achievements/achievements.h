#pragma once

#include <array>
#include <map>
#include <set>

#include "base/scope.h"
#include "game/player/achievement.h"
#include "game/progress/achievements/achievement_rewards.h"
#include "rules/achievements.h"

namespace quennary {

class BasePlayer;

/// The player's achievements, the three goals that the server sets among them, and the one goal that is
/// watched: `player.part<Achievements>()`. The steps of the tutorial are achievements too. The server counts;
/// this keeps the progress, asks for the reward of whatever is complete, and raises an AchievementEvent for
/// each change. It writes into the records of the login, so those stay current for all who read them.
///
/// An achievement that doesn't exist is an empty record, which is false in a condition.
class Achievements {
 public:
  static constexpr int DEFAULT_SKIP_COST = kAchievementSkipCost, kStarsPerRank = 5;
  static constexpr std::array<std::string_view, 10> RANKS = {
      "Lieutenant", "Commander", "Captain",   "Admiral",   "Admiral 2",
      "Admiral 3",  "Admiral 4", "Admiral 5", "Admiral 6", "Admiral 7"};
  using Goals = std::array<Achievement, 3>;  ///< slot 1 comes first

  explicit Achievements(BasePlayer& player);
  static Achievements& get();

  bool isComplete(std::string_view name) const { return getByName(name).isComplete(); }
  Achievement getByName(std::string_view name) const;
  std::vector<Achievement> getByCategory(std::string_view category) const;

  // The tutorial's goals count in none of these.
  int numCompletedAchievements() const;  ///< whose reward is collected
  int numAchievements() const;

  const Achievement& getAchievementGoal() const { return currentWatch_; }
  bool isCurrentGoalTutorial() const { return currentWatch_.isTutorial(); }
  bool isGoalOneOf(std::initializer_list<std::string_view> names) const;
  const Goals& getGoals() const { return goals_; }
  /// The slot that a goal has last left; 0 if it never did.
  int getPreviousGoalNumber(std::string_view name) const;
  /// An empty name clears the slot.
  void setGoal(int slot, std::string_view name);
  /// Makes it the watched goal.
  void setAchievementTask(std::string_view name);
  void setGoalAsTask(std::string_view name) { setAchievementTask(name); }

  void collect(const Achievement& achievement);
  /// Offers to complete it for solar.
  void skipAchievement(std::string_view name);
  void refresh();

  AchievementRewards rewards;

  // No caller in the game.
  int currentRank() const { return numCompletedAchievements() / kStarsPerRank; }
  void collectGoal() { collect(currentWatch_); }
  void collectNext();
  void disableSilentGoalComplete() { isSilentGoalCompleteEnabled_ = false; }
  /// While it is silent, completing an achievement raises no notice.
  void enableSilentGoalComplete() { isSilentGoalCompleteEnabled_ = true; }
  const std::vector<Achievement>& getAll() const { return achievements_; }
  Achievement getPreviousGoal(std::string_view name) const;
  /// For goals of the tutorial whose progress only the client sees.
  void manualGoalStatus(std::string_view name, int progress);

 private:
  void listen();
  void updateStatusList(const Value& information);
  void updateGlobalProgress();
  void updateStatus(const Value& news);
  void takeGoal(const Value& news);
  void takeReward(const Value& answer);
  void watch(const Achievement& goal);

  BasePlayer& player_;
  std::vector<Achievement> achievements_;
  Goals goals_;
  std::map<std::string, int, std::less<>> previousGoalNumbers_;
  std::set<std::string> collecting_;  // rewards that were asked for and not yet answered
  Achievement currentWatch_;
  bool isSilentGoalCompleteEnabled_ = false;
  Scope login_, scope_;
};

}  // namespace quennary
