#include <gtest/gtest.h>

#include "game/core/global.h"
#include "game/core/settings.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/services/billing/billing_service_android.h"
#include "game/services/platform/sharing.h"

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

}  // namespace
}  // namespace quennary
