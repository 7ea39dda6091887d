/*
 * Translates the stages of a mission, from being given to having its reward collected, into calls
 * to several analytics services. The functions keep no state and read the mission at the moment of
 * the call, so the caller must update it first, as MissionController::finishTask() does. The
 * mission's tutorial flag picks between two sets of start and completion events. Separately, a few
 * stories are tracked as tutorial steps, whatever that flag says.
 */
#include "game/progress/missions/mission_reports.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/account/player_device.h"
#include "game/core/global.h"
#include "game/progress/missions/mission.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/analytics_events.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/services/platform/apps_flyer_manager.h"
#include "game/services/surroundings.h"
#include "platform/device.h"

namespace quennary {
namespace {

/// Three stories always count as steps of the tutorial; the fourth depends on the report.
bool isTutorialStep(const Mission& mission, std::string_view fourth) {
  // "first_pvp" counts in taskFinished() and collectAsked(), "first_fightgroup" in introduced()
  // and completed(). The test goes by the story's name, so every mission of such a story passes.
  const std::string story = mission.getStoryName();
  return story == "first_blood" || story == "build_repairkit" || story == "pirate_outpost_no_materials" ||
         story == fourth;
}

Value eventParams(const Mission& mission) {
  return AnalyticsParams::mission(mission.isMissionTutorial(), mission.getStory().getId(), mission.getName());
}

void reportAndroidDevice() {
  const Device& device = Device::current();
  if (device.kind != Device::Kind::android) return;
  // Each fact gets a feature name of its own, such as
  // "tutorial_android_model_phone_split_extended". Device type 2 counts as a tablet, and any other
  // as a phone.
  const auto report = [&](std::string_view fact, const std::string& value) {
    Global::getMetrics()->trackFeatureUsageForce(fmt::format("tutorial_android_{}_{}_split_extended", fact,
                                                             PlayerDevice::type() == 2 ? "tablet" : "phone"),
                                                 value, "end");
  };
  // The larger side comes first, so that holding the device upright or sideways gives the same
  // value: 1080 by 1920 is sent as "1920x1080".
  report("resolution", fmt::format("{}x{}", std::max(device.screenWidth, device.screenHeight),
                                   std::min(device.screenWidth, device.screenHeight)));
  report("model", device.model);
  report("os", device.system);
}

}  // namespace

void MissionReports::given(const Mission& mission) {
  // completed() makes the same choice by the same flag, so a mission's start and completion stay
  // in one set.
  BaseAnalyticsEvent& event = mission.isMissionTutorial() ? TutorialStartedAnalyticsEvent::instance()
                                                          : MissionStartedAnalyticsEvent::instance();
  event.track(eventParams(mission));
}

void MissionReports::introduced(const Mission& mission) {
  if (isTutorialStep(mission, "first_fightgroup"))
    Global::getMetrics()->trackTutorial(mission.getName(), true);
}

void MissionReports::taskFinished(const Mission& mission, const std::string& task) {
  MetricsTracker& metrics = *Global::getMetrics();
  // The count already includes this task, so the first one finished gives the suffix " - 1".
  if (isTutorialStep(mission, "first_pvp"))
    metrics.trackTutorial(mission.getName(), false, fmt::format(" - {}", mission.getNumTaskCompleted()));
  metrics.trackDesignEvent("MissionTask:Complete > " + task);
  Surroundings::logSocialEvent("kv_mission_task_complete", 0, Value::object({{"kv_task_name", task}}));
}

void MissionReports::completed(const Mission& mission) {
  MetricsTracker& metrics = *Global::getMetrics();
  const std::string name = mission.getName();
  if (isTutorialStep(mission, "first_fightgroup")) metrics.trackTutorial(name, false, " - Complete");
  metrics.trackDesignEvent("Mission:Complete > " + name);
  metrics.trackFeatureUsage("mission_system", "mission", name);
  Surroundings::logSocialEvent("kv_mission_complete", 0, Value::object({{"kv_mission_name", name}}));
  // These two checks go by the mission's name, unlike the step test above, and add to the general
  // reports without replacing them.
  if (name == "defend_outpost") metrics.trackTutorial("tutorial_destroy_pirateoutpost");
  if (name == "fly_to_pirates") {
    AppsFlyerManager::sendTutorialCompletionEvent("finished_third_mission");
    AmplitudeTracker::send(AmplitudeTracker::EVENT_TUTORIAL_REWARD_COLLECTED_THIRD_MISSION);
  }
  BaseAnalyticsEvent& event = mission.isMissionTutorial() ? TutorialCompletedAnalyticsEvent::instance()
                                                          : MissionCompletedAnalyticsEvent::instance();
  event.track(eventParams(mission));
}

void MissionReports::skipAsked(const Mission& mission, const std::string& task) {
  // Sent when the skip is requested; skipped() follows once the server has accepted it.
  Value params = eventParams(mission);
  params.set("missionTaskName", task);
  MissionSkippedAnalyticsEvent::instance().track(params);
}

void MissionReports::skipped(const std::string& mission, const std::string& task, int64_t price) {
  // The caller passes the price as a positive amount, whichever way the balance moved.
  MetricsTracker& metrics = *Global::getMetrics();
  metrics.trackVirtualGoodsFeaturePurchase("skip_mission_task", task, price, MetricsTracker::HARD_CURRENCY);
  metrics.trackDesignEvent("Solar:Task Skipped > " + task);
  Surroundings::logSocialEvent("kv_mission_task_skipped", double(price),
                               Value::object({{"kv_task_name", mission}}));
}

void MissionReports::collectAsked(const Mission& mission) {
  // A mission of "first_pvp" passes both tests, so it sends its tutorial step and, on Android, the
  // device facts.
  if (isTutorialStep(mission, "first_pvp")) Global::getMetrics()->trackTutorial(mission.getName());
  if (mission.getStoryName() == "first_pvp") reportAndroidDevice();
}

void MissionReports::collected(const std::string& mission) {
  // The name is all that is needed, which lets the controller report a mission that it doesn't
  // hold.
  Global::getMetrics()->trackDesignEvent("Mission:Collected > " + mission);
  Surroundings::logSocialEvent("kv_mission_collected", 0, Value::object({{"kv_mission_name", mission}}));
}

}  // namespace quennary
