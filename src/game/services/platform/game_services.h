#pragma once

#include <map>
#include <string>
#include <string_view>

#include "base/signal.h"
#include "game/services/service_kit.h"

namespace quennary {

/// The game service of Android: signing in, and the game's achievements shown there. Without its kit nobody
/// is ever signed in and nothing happens.
///
/// Kit "playGames": isSignedIn and the operations below by their names. Its events: signedIn {id, name},
/// signedOut, and others for the log. The setting "play_games_achievements" has its ids by achievement.
class GoogleGamesManager {
 public:
  using Id = std::string_view;

  GoogleGamesManager();

  bool isSupported() const { return kit_.supported(); }
  bool checkSignedIn() const;
  void signIn() const;
  void signOut() const { kit_.call("signOut"); }
  /// By the game's own name; achievements that the service doesn't know are left out.
  void achievementCompleted(std::string_view name) const;
  void unlockAchievement(Id id) const;
  void showAchievements() const { ask("showAchievements"); }

  std::map<std::string, std::string, std::less<>> AchievementMap;
  Signal<> signedIn, signedOut;

  // No caller in the game.
  void incrementAchievement(Id id, int steps) const;
  void revealAchievement(Id id) const { ask("revealAchievement", Value::object({{"id", id}})); }
  void showAllLeaderboards() const { ask("showAllLeaderboards"); }
  void loadAchievements() const { ask("loadAchievements"); }
  void loadLeaderboards() const { ask("loadLeaderboards"); }
  void loadScores(Id leaderboard, bool aroundPlayer = false) const;

 private:
  void ask(std::string_view operation, Value arguments = Value::object()) const;

  const ServiceKit kit_{"playGames"};
  Scope scope_;
};

/// The game service of iOS. What the service answers is only logged.
///
/// Kit "gameCenter": available, isAuthenticated, offers {feature}, showBanners and the operations below by
/// their names. Its events: authenticated {alias, id, underage}, authenticationFailed {message}, and others.
class GameCenterManager {
 public:
  using Id = std::string_view;

  GameCenterManager();
  void authenticateUser() const { kit_.call("authenticateUser"); }
  void reportAchievement(Id achievement, double percent = 100) const;

  // No caller in the game.
  void authenticateUserDeferred() const { kit_.call("authenticateUserDeferred"); }
  void showDeferredAuthUI() const;
  bool checkAuthentication() const;
  void reportScore(Id leaderboard, double score, int context = 0) const;
  void showLeaderboard(Id leaderboard) const;
  void showAchievements() const { ask("showAchievements"); }
  void showChallenges() const;
  void inviteFriends(const Value& playerIds) const {
    ask("inviteFriends", Value::object({{"ids", playerIds}}));
  }
  void resetAchievements() const { ask("resetAchievements"); }
  void loadMyPlayerData() const { ask("loadMyPlayerData"); }
  void loadLeaderboardData() const { kit_.call("loadLeaderboardData"); }
  void loadAchievementData() const { kit_.call("loadAchievementData"); }
  void loadAchievementProgress() const { kit_.call("loadAchievementProgress"); }
  void loadFriends() const { kit_.call("loadFriends"); }
  void loadScoreData(Id leaderboard) const;
  void loadMyPhoto() const { kit_.call("loadMyPhoto"); }
  void generateSignatureVerificationData() const;

 private:
  bool offers(const char* feature) const;
  void ask(std::string_view operation, Value arguments = Value::object()) const;

  const ServiceKit kit_{"gameCenter"};
  int inCount = 0, outCount = 0;
  Scope scope_;
};

}  // namespace quennary
