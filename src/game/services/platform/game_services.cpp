/*
 * Connects the game with Google's and Apple's game services, each through a kit that may be
 * absent. In both classes ask() first has the kit confirm that a player is signed in, and drops
 * the operation with a line in the log if not; some calls skip that check and go straight to the
 * kit. The first class also translates the game's achievement names into ids from the settings.
 * The second counts logins and failures for its log.
 */
#include "game/services/platform/game_services.h"

#include "base/json.h"
#include "base/log.h"
#include "game/core/global.h"
#include "game/core/settings.h"

namespace quennary {
namespace {

constexpr char kLog[] = "game services";
// The names the game uses, which are also the keys under "play_games_achievements" in the
// settings. A name that isn't listed here gets no id, so completing that achievement unlocks
// nothing.
constexpr const char* kAchievements[] = {"general_collect_credits_500",
                                         "general_collect_credits_5000",
                                         "general_collect_credits_50000",
                                         "fight_kill_pirates_50",
                                         "fight_kill_pirates_500",
                                         "fight_kill_pirates_5000",
                                         "fight_kill_boss_5",
                                         "fight_use_booster",
                                         "fight_use_nuclear_weapon",
                                         "fight_use_repairkit",
                                         "fight_shoot_rockets_500",
                                         "fight_shoot_rockets_5000",
                                         "fight_shoot_rockets_50000",
                                         "fight_shoot_energy_500",
                                         "fight_shoot_energy_5000",
                                         "fight_shoot_energy_50000",
                                         "crafting_mine_asteroid_1000",
                                         "crafting_mine_asteroid_10000",
                                         "crafting_mine_asteroid_100000",
                                         "crafting_produce_times_5",
                                         "crafting_produce_times_50",
                                         "crafting_produce_times_500",
                                         "crafting_build_weapons_1",
                                         "crafting_build_weapons_5",
                                         "crafting_build_ammo_5",
                                         "crafting_build_ammo_50",
                                         "crafting_build_ammo_500",
                                         "crafting_produce_ships_1",
                                         "crafting_produce_ships_5",
                                         "domination_build_small_outpost_5",
                                         "domination_build_small_outpost_50",
                                         "domination_build_small_outpost_500"};

}  // namespace

GoogleGamesManager::GoogleGamesManager() {
  // Without the kit the map stays empty, and achievementCompleted() then finds nothing and returns
  // quietly.
  if (!kit_.supported()) return;
  // Global::settings must be loaded before this object is made, as the ids are read just once. A
  // name with an empty id stays in the map, and unlockAchievement() passes over it.
  for (const char* name : kAchievements)
    AchievementMap[name] = Global::settings->services["play_games_achievements"][name].text();
  kit_.listen(scope_, [this](std::string_view event, const Value& data) {
    logDebug(kLog, "{}", writeJson(data));
    // The signals follow the log line, so the log shows the event before anything its listeners
    // do.
    if (event == "signedIn") signedIn();
    if (event == "signedOut") signedOut();
  });
}

bool GoogleGamesManager::checkSignedIn() const {
  // Asked anew at each check and not remembered here, so a player who signs out elsewhere is
  // noticed by the next operation.
  const bool in = kit_.call("isSignedIn").flag();
  if (!in) logDebug(kLog, "nobody is signed in");
  return in;
}

void GoogleGamesManager::ask(std::string_view operation, Value arguments) const {
  // An operation for a player who isn't signed in is dropped, not kept for later; the caller isn't
  // told.
  if (checkSignedIn()) kit_.call(operation, std::move(arguments));
}

void GoogleGamesManager::signIn() const {
  if (!checkSignedIn()) kit_.call("signIn");
}

void GoogleGamesManager::achievementCompleted(std::string_view name) const {
  // Uses find() and not [], so an unknown name adds no empty entry, and the method can stay const.
  if (const auto found = AchievementMap.find(name); found != AchievementMap.end())
    unlockAchievement(found->second);
}

void GoogleGamesManager::unlockAchievement(Id id) const {
  // Stops an empty id before the kit is asked anything, whether it comes from the map or straight
  // from a caller.
  if (!id.empty()) ask("unlockAchievement", Value::object({{"id", id}}));
}

void GoogleGamesManager::incrementAchievement(Id id, int steps) const {
  ask("incrementAchievement", Value::object({{"id", id}, {"steps", steps}}));
}

void GoogleGamesManager::loadScores(Id leaderboard, bool aroundPlayer) const {
  ask("loadScores", Value::object({{"id", leaderboard}, {"timeSpan", 2}, {"aroundPlayer", aroundPlayer}}));
}

GameCenterManager::GameCenterManager() {
  // Two questions: whether the kit exists, and whether the service can be used on this device. If
  // either fails, nobody listens and both counters stay at 0.
  if (!kit_.supported() || !kit_.call("available").flag()) return;
  if (offers("banners")) kit_.call("showBanners");
  kit_.listen(scope_, [this](std::string_view event, const Value& data) {
    // Counted before the line is logged, so the first login shows as "1/0" and a failure after it
    // as "1/1". These are totals since the start, not the present state; checkAuthentication()
    // tells that.
    if (event == "authenticated") ++inCount;
    if (event == "authenticationFailed") ++outCount;
    // These data prove who the player is.
    if (event != "verificationData") logDebug(kLog, "{}/{} {}", inCount, outCount, writeJson(data));
  });
}

bool GameCenterManager::offers(const char* feature) const {
  // The methods that need banners, challenges or verification ask here first, as not every device
  // has them.
  return kit_.call("offers", Value::object({{"feature", feature}})).flag();
}

bool GameCenterManager::checkAuthentication() const {
  const bool in = kit_.call("isAuthenticated").flag();
  if (!in) logDebug(kLog, "not logged in!");
  return in;
}

void GameCenterManager::ask(std::string_view operation, Value arguments) const {
  // Operations are dropped while nobody is logged in, and the log gets the reason.
  if (checkAuthentication()) kit_.call(operation, std::move(arguments));
}

void GameCenterManager::showDeferredAuthUI() const {
  // The kit answers whether it had a login screen to show; a no ends in the log and not with the
  // caller.
  if (!kit_.call("showDeferredAuthUI").flag()) logDebug(kLog, "Deferred auth ui not available!");
}

void GameCenterManager::reportScore(Id leaderboard, double score, int context) const {
  ask("reportScore", Value::object({{"id", leaderboard}, {"score", score}, {"context", context}}));
}

void GameCenterManager::reportAchievement(Id achievement, double percent) const {
  // Game Center counts from 0 to 100, so an achievement that is half done is 50 and not 0.5.
  ask("reportAchievement", Value::object({{"id", achievement}, {"percent", percent}}));
}

void GameCenterManager::showLeaderboard(Id leaderboard) const {
  // Opens on the scores of today, whereas loadScoreData() asks for those of all time.
  ask("showLeaderboard", Value::object({{"id", leaderboard}, {"timeScope", "today"}}));
}

void GameCenterManager::showChallenges() const {
  // The feature is checked before the login, so the log names the lasting reason first.
  if (!offers("challenges")) return logDebug(kLog, "Challenges requires ios6.");
  ask("showChallenges");
}

void GameCenterManager::loadScoreData(Id leaderboard) const {
  // Goes to the kit without the login check of ask(). It requests places 1 to 100 among all
  // players, and nothing is returned here.
  kit_.call("loadScoreData", Value::object({{"id", leaderboard},
                                            {"playerScope", "global"},
                                            {"timeScope", "allTime"},
                                            {"from", 1},
                                            {"to", 100}}));
}

void GameCenterManager::generateSignatureVerificationData() const {
  // Checks the feature but not the login. The method returns nothing, and the listener in the
  // constructor keeps the event "verificationData" out of the log.
  if (!offers("verification")) return logDebug(kLog, "Signature verification not supported (needs ios7+!)");
  kit_.call("generateSignatureVerificationData");
}

}  // namespace quennary
