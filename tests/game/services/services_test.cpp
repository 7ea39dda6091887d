#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "game/assets/storage/local_cache.h"
#include "game/core/global.h"
#include "game/core/settings.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/services/billing/billing_service_android.h"
#include "game/services/platform/facebook_controller.h"
#include "game/services/platform/game_services.h"
#include "game/services/platform/sharing.h"
#include "platform/files.h"
#include "platform/workers.h"

namespace quennary {
namespace {

TEST(Services, TheCollectorsTimestampsPadOnlyTheMonth) {
  EXPECT_EQ(DeltaDNAController::timestamp(1709622249012), "2024-03-5 7:4:9.12");
  EXPECT_EQ(DeltaDNAController::timestamp(1731678330250), "2024-11-15 13:45:30.250");
}

TEST(Services, SectorsPartsAndPacksHaveTheNumbersThatTheServicesKnow) {
  EXPECT_EQ(AmplitudeTracker::sectorProperty("Worgen"), "area_sector_visited_14");
  EXPECT_EQ(AmplitudeTracker::sectorProperty("Mandis"), "faction_B_sector_visited_01");
  EXPECT_TRUE(AmplitudeTracker::sectorProperty("Nowhere").empty());
  EXPECT_EQ(AmplitudeTracker::partProperty("part_gear"), "item_part_received_31");
  EXPECT_EQ(AmplitudeTracker::partProperty("moonstone"), "item_part_received_00");
  EXPECT_EQ(AmplitudeTracker::packProperty("solar_pack_3_2"), "hard_currency_purchased_03");
  EXPECT_TRUE(AmplitudeTracker::packProperty("starter_kit_1").empty());
  EXPECT_EQ(BillingServiceAndroid::allItems().size(), 81u);
}

TEST(Services, TheFirstStepsOfTheTutorialSilenceOtherUsageReports) {
  Settings settings("");
  settings.services = Value::object({{"usage_metrics_key", "key"}});
  Settings* const before = std::exchange(Global::settings, &settings);
  std::string heard;
  ServiceKit::standIn("usageMetrics", [&](std::string_view operation, const Value& report) {
    heard += report["subType"].text(operation) + " ";
    return Value();
  });
  MetricsTracker metrics;
  metrics.trackTutorial("tutorial_start", true);
  metrics.trackLevelUp(2);
  metrics.trackNPCKills(1);
  metrics.trackTutorial("tutorial_first_fight", false, "_Wave2");
  metrics.trackTutorial("tutorial_fight_beacons");
  metrics.trackNPCKills(4);
  metrics.trackNPCKills(20);
  metrics.trackLevelUp(3);
  EXPECT_EQ(heard, "Begin_Start Start_Sector_Wave2 Aiming_End 20 levelUp ");
  ServiceKit::standIn("usageMetrics", nullptr);
  Global::settings = before;
}

TEST(Services, OnlyTheLatestShareHearsOfTheEndAndOnce) {
  ServiceKit::standIn("shareMessage", [](std::string_view, const Value&) { return Value(true); });
  GenericMessageControllerMobile sharing;
  Scope scope;
  int first = 0, second = 0;
  sharing.inviteFriends(scope, [&] { ++first; });
  sharing.inviteFriends(scope, [&] { ++second; });
  ServiceKit::raise("shareMessage", "shared");
  ServiceKit::raise("shareMessage", "finished");
  EXPECT_EQ(first, 0);
  EXPECT_EQ(second, 1);
  ServiceKit::standIn("shareMessage", nullptr);
}

/// Says yes to everything, and notes the operations other than questions.
struct NotingKit {
  explicit NotingKit(const char* kit) : name(kit) {
    ServiceKit::standIn(name, [this](std::string_view operation, const Value& arguments) {
      if (operation.starts_with("is")) return Value(signedIn);
      if (operation != "supported" && operation != "available" && operation != "offers")
        asked += std::string(operation) + (arguments.has("id") ? ":" + arguments["id"].text() : "") + " ";
      return Value(true);
    });
  }
  ~NotingKit() { ServiceKit::standIn(name, nullptr); }
  std::string name, asked;
  bool signedIn = false;
};

TEST(Services, GameServicesHearOfAchievementsOnlyWhileSomebodyIsSignedIn) {
  Settings settings("");
  settings.services =
      Value::object({{"play_games_achievements", Value::object({{"fight_use_booster", "B7"}})}});
  Settings* const before = std::exchange(Global::settings, &settings);
  NotingKit play("playGames"), center("gameCenter");
  const GoogleGamesManager android;
  const GameCenterManager apple;
  for (const bool signedIn : {false, true}) {
    play.signedIn = center.signedIn = signedIn;
    android.signIn();
    android.achievementCompleted("fight_use_booster");
    android.achievementCompleted("tutorial_first_fight");
    apple.reportAchievement("fight_use_booster");
    apple.loadFriends();
  }
  EXPECT_EQ(play.asked, "signIn unlockAchievement:B7 ");
  EXPECT_EQ(center.asked, "showBanners loadFriends reportAchievement:fight_use_booster loadFriends ");
  Global::settings = before;
}

TEST(Services, OnlyAnInvitationThatWasSentCountsAndGraphAnswersFindTheirCaller) {
  const std::string folder = fmt::format("{}services-{}", testing::TempDir(), getpid());
  keepFilesUnder(folder);
  Workers workers(0);
  auto cache = std::make_unique<LocalCache>(workers);
  LocalCache* const before = std::exchange(Global::cache, cache.get());
  NotingKit kit("social");
  FacebookControllerMobile network;
  Scope scope;
  std::string heard;
  const auto invite = [&] {
    network.sendRequestDialog(
        scope, [&](bool sent) { heard += sent ? "sent " : "unsent "; }, "Title", "Text");
  };
  invite();  // nobody is logged in
  ServiceKit::raise("socialAnswer", "loggedIn", Value::object({{"id", "4711"}}));
  for (const char* end : {"dialogCancelled", "dialogFailed", "dialogFinished"}) {
    invite();
    ServiceKit::raise("social", end);
    ServiceKit::raise("social", "dialogFinished");
  }
  network.getRegisterData(scope, [&](const Value&) { heard += "profile "; });
  network.getFriendList(scope, [&](const Value&) { heard += "friends "; });
  for (const char* path : {"me/apprequests", "me/invitable_friends", "me/invitable_friends", "/me"})
    ServiceKit::raise("social", "graph", Value::object({{"path", path}}));
  EXPECT_EQ(heard, "unsent unsent unsent sent friends profile ");
  EXPECT_EQ(kit.asked, "requestDialog requestDialog requestDialog graph graph ");
  Global::cache = before;
  cache = nullptr;
  std::filesystem::remove_all(folder);
}

TEST(Services, ATutorialStepIsOneEvent) {
  const auto nextId = [] { return AmplitudeTracker::CreateEventData("probe")["event_id"].integer(); };
  for (int step = 1; step <= 27; ++step) {
    const int64_t before = nextId();
    AmplitudeTracker::sendTutorialStep(step);
    EXPECT_EQ(nextId() - before - 1, step == 15 || step == 21 || step == 24 ? 0 : 1) << step;
  }
}

}  // namespace
}  // namespace quennary
