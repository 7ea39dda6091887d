/*
 * Gets the device's push token from the kit and makes it known to the game server and to listeners
 * inside the game. init() listens before it starts the kit, heard() stores the token and raises
 * the signal, and the other methods read what was stored. Without a token tags are dropped, while
 * registerDevice() still names the client.
 */
#include "game/services/platform/easy_push_notification.h"

#include "base/json.h"
#include "base/log.h"
#include "game/account/account_authentication.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/missions/mission_controller.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/device_words.h"
#include "game/services/surroundings.h"

namespace quennary {

void EasyPushNotification::init(bool autoRegister) {
  const std::string appId = serviceSetting("push_app_id");
  if (appId.empty() || !kit_.supported() || !kit_.call("available").flag())
    return logDebug("push", "there are no notifications here");
  kit_.listen(scope_, [this](std::string_view event, const Value& data) { heard(event, data); });
  kit_.call("start", Value::object({{"appId", appId},
                                    {"project", serviceSetting("push_project")},
                                    {"autoRegister", autoRegister}}));
  if (!autoRegister) registerForNotifications();
}

void EasyPushNotification::registerForNotifications() {
  if (!deviceToken.empty()) return;
  kit_.call("register");
  // Tries again every ten seconds until heard() has stored a token, so a failed registration needs
  // no handling of its own.
  clock_.after(scope_, 10s, [this] { registerForNotifications(); });
}

void EasyPushNotification::heard(std::string_view event, const Value& data) {
  if (event == "tokenRegistered") {
    // Stored before the signal is raised, because listeners fetch it with getDeviceToken().
    deviceToken = data["token"].text();
    return DeviceTokenRegistered();
  }
  if (event == "foreground") AmplitudeTracker::send(AmplitudeTracker::EVENT_PUSH_NOTIFICATION_FOREGROUND);
  if (event == "resumed") AmplitudeTracker::send(AmplitudeTracker::EVENT_PUSH_NOTIFICATION_BACKGROUND);
  logDebug("push", "{}", writeJson(data));
}

void EasyPushNotification::registerDevice() {
  Global::requests->updateServerName(Surroundings::loginData()["name"].text());
  // The connection is checked when the half second is over, since it can be lost in the meantime.
  clock_.after(scope_, 500ms, [this] {
    if (Global::server->isConnected()) Global::requests->setClient(DeviceWords::client(), deviceToken);
  });
}

void EasyPushNotification::setOneSignalTags(const Value& tags) const {
  if (deviceToken.empty()) return logDebug("push", "no tags without a token");
  kit_.call("setTags", Value::object({{"tags", tags}}));
}

void EasyPushNotification::addPlayerTags() const {
  // Needs a player, so call it once Global::basePlayer is set. A missing account is allowed and
  // gives FACEBOOK 0; the flags are sent as 1 or 0.
  const BasePlayer& player = *Global::basePlayer;
  const bool tutorialComplete = MissionController::get().isMissionCollected("fly_to_pirates");
  setOneSignalTags(Value::object({{"DPLEVEL", player.getDPLevel()},
                                  {"XPLEVEL", player.getXPLevel()},
                                  {"TUTORIAL_COMPLETE", int(tutorialComplete)},
                                  {"FACEBOOK", int(Global::account && Global::account->isFBAccount())},
                                  {"NOTIFICATION", int(areNotificationsEnabled())}}));
}

}  // namespace quennary
