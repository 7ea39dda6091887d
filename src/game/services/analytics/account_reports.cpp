/*
 * Passes the milestones of an account on to several analytics services, each with its own calls.
 * Two file-wide variables link the moments: registered() sets a flag and tutorialStep() may fill a
 * list, and enteredGame() uses up both. It therefore has to run after the login data, the player
 * and the metrics tracker are there.
 */
#include "game/services/analytics/account_reports.h"

#include <algorithm>
#include <vector>

#include "game/account/player_device.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/analytics_events.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/services/analytics/mix_panel_helper.h"
#include "game/services/analytics/simplest_tracker.h"
#include "game/services/device_words.h"
#include "game/services/surroundings.h"
#include "platform/device.h"

namespace quennary {
namespace {

bool isFirstStart = false;  // between a registration and its first player information
// Steps reported while the core id is still "0", kept in the order they came.
std::vector<int> waitingSteps;

// Used with the answer to a registration and with the login data, so both need these four keys.
// The call for the profile stays last, after each property has been registered.
void identify(const Value& record) {
  MixPanelHelper::identify(Surroundings::coreId());
  for (const char* key : {"server_id", "country", "affiliate_id", "partnerID"})
    MixPanelHelper::registerProperty(key, record[key].text());
  MixPanelHelper::registerProperty("device_type", DeviceWords::device());
  MixPanelHelper::registerProperty("platform", DeviceWords::platform());
  MixPanelHelper::registerProperty("model", DeviceWords::model());
  MixPanelHelper::eventPropertiesToProfile();
}

// Outside Android this is the system's text from Device, not a model.
std::string phoneModel() {
  return DeviceWords::isAndroid() ? PlayerDevice::model() : Device::current().system;
}

// Overwrites both keys, even if the event came with them.
Value withUnknownPerson(Value event) {
  event.set("birthYear", 0);
  event.set("gender", "");
  return event;
}

}  // namespace

void AccountReports::registered(const Value& record) {
  isFirstStart = true;
  MetricsTracker& metrics = *Global::getMetrics();
  Surroundings::logSocialEvent("fb_mobile_complete_registration");
  // setup() goes ahead of the metrics reports below and gives them the new account's id, read from
  // the answer since no player is needed here.
  metrics.setup(false, record["core_user_id"].number());
  metrics.trackFeatureUsageForce("sign_up_plattform", DeviceWords::platform(), DeviceWords::device());
  metrics.trackFeatureUsageForce("sign_up_device", DeviceWords::device(), DeviceWords::platform());
  if (!DeviceWords::isDesktop()) metrics.trackFeatureUsage("sign_up_model", phoneModel());
  identify(record);
  MixPanelHelper::trackRegister();
  metrics.trackRegister();
  NewPlayerAnalyticsEvent::trackOnce();
}

void AccountReports::loggedIn(Value event) {
  AccountLoginAnalyticsEvent::instance().track(withUnknownPerson(std::move(event)));
}

void AccountReports::connected(Value event) {
  AccountConnectAnalyticsEvent::trackOnce(withUnknownPerson(std::move(event)));
}

void AccountReports::registering(int faction) {
  // 1 gives "Verarid"; every other number gives "Rodadu".
  Global::tracker->sendEvent("Faction", "Select", faction == 1 ? "Verarid" : "Rodadu", "1");
}

void AccountReports::clientData() {
  // Put together by hand, since AmplitudeTracker::send() makes its own record and adds no client
  // data.
  Value record = AmplitudeTracker::CreateEventData("clientData");
  AmplitudeTracker::AddClientData(record);
  AmplitudeTracker::SendTrackingEvent(record);
}

void AccountReports::tutorialStep(int step) {
  // The id "0" stands for a player not known yet. With any other id the step goes out at once.
  if (Surroundings::coreId() != "0") return AmplitudeTracker::sendTutorialStep(step);
  waitingSteps.push_back(step);
}

void AccountReports::enteredGame() {
  const BasePlayer& player = *Global::basePlayer;
  MetricsTracker& metrics = *Global::getMetrics();
  // The list is emptied before the loop. Should the id still be "0", tutorialStep() appends to the
  // fresh list and not to the one being walked, and the steps wait for the next call.
  for (const int step : std::exchange(waitingSteps, {})) tutorialStep(step);
  // Reading the flag also clears it, so only the first entry after a registration counts as new
  // and reports a sign-up. A later login in the same run gets false.
  Global::tracker->isNewPlayer = std::exchange(isFirstStart, false);
  if (Global::tracker->isNewPlayer) metrics.trackSignUp(player.getCoreUID());
  metrics.login();
  metrics.trackFeatureUsage("login_plattform", DeviceWords::platform(), DeviceWords::device());
  metrics.trackFeatureUsage("login_device", DeviceWords::device(), DeviceWords::platform());
  metrics.trackFeatureUsage("session_count", std::to_string(player.getSessionCount()));
  if (!DeviceWords::isDesktop()) metrics.trackFeatureUsage("login_model", phoneModel());
  metrics.init();
  identify(Surroundings::loginData());
  MixPanelHelper::trackLogin();
  // The id is turned into a number first; one that gives 0 registers nothing.
  if (Value(player.getFBId()).integer() > 0) MixPanelHelper::registerProperty("social", "facebook");
  Global::tracker->begin(Surroundings::coreId());
  Global::tracker->sendEvent("Account", "login");
  Global::tracker->sendUtmData();
}

}  // namespace quennary
