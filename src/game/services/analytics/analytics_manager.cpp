/*
 * Completes catalogue events and posts them to the collector. AnalyticsManager forwards init,
 * disconnect and track to its controllers, of which the constructor adds one, the
 * DeltaDNAController. That one is switched on by a non-empty url_, which init builds from the
 * settings and disconnect clears; events raised while it is empty are dropped, not kept. track
 * writes the user, session and common parameters into the event's own data before posting it.
 */
#include "game/services/analytics/analytics_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <chrono>

#include "base/json.h"
#include "game/assets/storage/local_cache.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/core/version.h"
#include "game/player/base_player.h"
#include "game/services/analytics/analytics_events.h"
#include "game/services/analytics/report_queue.h"
#include "game/services/device_words.h"
#include "game/services/service_kit.h"
#include "platform/page.h"
#include "platform/window.h"

namespace quennary {
namespace {

constexpr char kUserId[] = "DELTA_USER_ID";
// platform() compares these with case and then raises the match to capitals, so "vk" and "VK" both
// end as "VK".
constexpr std::string_view kEnvironments[] = {"pelloran", "tunmarch", "facebook", "gameroom", "generic",
                                              "dornel",   "zarnessa", "brisolde", "vk",       "VK"};

// Replaces each 'x' with a hex digit and each 'y' with one of 8, 9, a or b; other characters stay,
// so a pattern's fixed text must not contain these two letters. Digits mix the clock, lowest hex
// digit first, with a random number; once the time is used up they are random alone. For 'y', a
// digit of 7 gives (7 & 3) | 8 = 11, which is 'b'.
std::string fromTemplate(std::string pattern) {
  int64_t time = wallMilliseconds();
  for (char& letter : pattern) {
    if (letter != 'x' && letter != 'y') continue;
    const int digit = int((time + Utils::rand(0, 15)) % 16);
    time /= 16;
    letter = "0123456789abcdef"[letter == 'x' ? digit : (digit & 3) | 8];
  }
  return pattern;
}

}  // namespace

AnalyticsManager::AnalyticsManager() { controllers_.push_back(std::make_unique<DeltaDNAController>()); }

AnalyticsManager& AnalyticsManager::instance() {
  static AnalyticsManager manager;
  return manager;
}

void AnalyticsManager::init() {
  for (const auto& controller : controllers_) controller->init();
}

void AnalyticsManager::disconnect() {
  for (const auto& controller : controllers_) controller->disconnect();
}

void AnalyticsManager::track(BaseAnalyticsEvent& event) {
  for (const auto& controller : controllers_) controller->track(event);
}

void DeltaDNAController::init() {
  // Drops the listener and address of an earlier init, so that a repeated call adds no second
  // listener and missing settings leave sending off.
  disconnect();
  const std::string address = serviceSetting("collector"), key = serviceSetting("collector_key");
  if (address.empty() || key.empty()) return;
  url_ = address + "/" + percentEncoded(key) + "/bulk";
  Global::server->addExtensionListener(scope_, "onDeltaID", [this](const Value& answer) {
    const std::string known = answer["deltaId"].text();
    // With no id on the server, this device's own is sent there; otherwise the server's replaces
    // the one here, also in the cache.
    if (known.empty()) return Global::requests->setDeltaId(userId());
    userId_ = known;
    Global::cache->storeValue(kUserId, known);
  });
}

// The user and session ids stay, so events after a new init continue the same session.
void DeltaDNAController::disconnect() {
  scope_.reset();
  url_.clear();
  Reports::collector.clear();
}

const std::string& DeltaDNAController::userId() {
  if (userId_.empty()) userId_ = Global::cache->getValue(kUserId).text();
  if (userId_.empty()) {
    userId_ = fromTemplate("xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx");
    // Stored at once, so that the next run finds the same id.
    Global::cache->storeValue(kUserId, userId_);
  }
  return userId_;
}

void DeltaDNAController::track(BaseAnalyticsEvent& event) {
  if (url_.empty()) return;
  if (sessionId_.empty()) sessionId_ = fromTemplate("session-xxxxxxxx-xxxx-yxxx-xxxxxxxxxxxx");
  Value& data = event.data();
  data.set("userID", userId());
  data.set("sessionID", sessionId_);
  // The data object outlives the call, so these fields are overwritten at each sending; the UUID
  // is new each time.
  data.set("eventUUID", Utils::generateUUID());
  data.set("eventTimestamp", timestamp(wallMilliseconds()));
  Value& params = data.entry("eventParams");
  params.set("userLevel", Global::basePlayer ? Global::basePlayer->getXPLevel() : 0);
  params.set("platform", platform());
  params.set("sdkVersion", DeviceWords::platformCode() + " " + Version::readable());
  Reports::collector.send({.address = url_, .body = writeJson(data), .contentType = "application/json"});
}

std::string DeltaDNAController::getOS() {
  const std::string code = DeviceWords::platformCode();
  if (code == "AND") return "ANDROID";
  if (code == "WIN") return "PC";
  return code == "IOS" || code == "MAC" ? code : "WEB";
}

std::string DeltaDNAController::getDeviceType() {
  // platform() asks for this only off the desktop, giving names such as "ANDROID_TABLET",
  // "IOS_MOBILE" or "WEB_CLIENT".
  if (getOS() == "WEB") return "CLIENT";
  return DeviceWords::isLargeTablet() ? "TABLET" : "MOBILE";
}

std::string DeltaDNAController::platform() {
  if (!DeviceWords::isDesktop()) return getOS() + "_" + getDeviceType();
  std::string environment = Page::parameter("environment");
  if (std::ranges::find(kEnvironments, environment) == std::end(kEnvironments)) return "WEB";
  for (char& letter : environment) letter = char(std::toupper(letter));
  return environment;
}

std::string DeltaDNAController::timestamp(int64_t utcMilliseconds) {
  using namespace std::chrono;
  const sys_time<milliseconds> moment{milliseconds(utcMilliseconds)};
  // For 187384005 the parts are day 3 of January 1970, 4 h, 3 min, 4 s and 5 ms, written
  // "1970-01-3 4:3:4.5".
  const year_month_day date{floor<days>(moment)};
  const hh_mm_ss time{moment - floor<days>(moment)};
  return fmt::format("{}-{:02}-{} {}:{}:{}.{}", int(date.year()), unsigned(date.month()),
                     unsigned(date.day()), time.hours().count(), time.minutes().count(),
                     time.seconds().count(), time.subseconds().count());
}

}  // namespace quennary
