/*
 * Builds event records and hands them to the queue for the event API. CreateEventData() starts a
 * record with the fields common to all events, the Add methods extend it in place, and
 * SendTrackingEvent() turns it into JSON and passes it on. send() and sendWithPlayer() run that
 * whole path for simple events. Records can be made before there is a server or a player.
 */
#include "game/services/analytics/amplitude_tracker.h"

#include "base/json.h"
#include "base/log.h"
#include "game/account/player_device.h"
#include "game/assets/language/localization.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/core/version.h"
#include "game/player/base_player.h"
#include "game/services/analytics/report_queue.h"
#include "game/services/device_words.h"
#include "game/services/service_kit.h"
#include "game/services/surroundings.h"
#include "platform/device.h"

namespace quennary {
namespace {

// Shared by all records and starting over with each run of the program. It goes up when a record
// is made, so one that is never sent leaves a gap.
int64_t eventID = AmplitudeTracker::EVENT_ID_START;

}  // namespace

// Server and player may both be missing early on; time and session id are 0 then.
Value AmplitudeTracker::CreateEventData(std::string_view type) {
  logDebug("analytics", "Amplitude Create Event Data {}", type);
  return Value::object({{KEY_USER_ID, Surroundings::coreId()},
                        {KEY_TIME, Global::server ? int64_t(Global::server->getServerTime()) : 0},
                        {KEY_EVENT_ID, std::to_string(eventID++)},
                        {KEY_EVENT_TYPE, type},
                        {KEY_SESSION_ID, Global::basePlayer ? Global::basePlayer->getSessionId() : 0},
                        {KEY_INSERT_ID, Utils::generateUUID()},
                        {KEY_APP_VERSION, Version::readable()}});
}

// Writes into the nested object, not the top level. Values are text here, so a flag is the word
// "true" and not a boolean.
void AmplitudeTracker::AddUserData(Value& record, std::string_view key, std::string_view value) {
  record.entry(KEY_USER_PROPERTIES).set(key, value);
}

void AmplitudeTracker::AddEventPropData(Value& record, std::string_view key, std::string_view value) {
  record.entry(KEY_EVENT_PROPERTIES).set(key, value);
}

void AmplitudeTracker::AddEventData(Value& record, std::string_view key, std::string_view value) {
  record.set(key, value);
}

// Expects a record from CreateEventData() and adds top-level fields. Brand, type, model and system
// version are set only where the Android branch below applies.
void AmplitudeTracker::AddClientData(Value& record) {
  const Device& device = Device::current();
  record.set(KEY_DEVICE_PLATFORM, PlayerDevice::platform());
  record.set(KEY_DEVICE_OS_NAME, device.system);
  record.set(KEY_DEVICE_MANUFACTURER, device.maker);
  // Splits at the first blank: "Android 9" becomes the name "Android" and the version "9",
  // replacing the full text set above. Without a blank the split is left out, since substr(blank +
  // 1) would wrap round to 0 and give the whole text as the version.
  if (const size_t blank = device.system.find(' '); DeviceWords::isAndroid() && blank != std::string::npos) {
    record.set(KEY_DEVICE_OS_NAME, device.system.substr(0, blank));
    record.set(KEY_DEVICE_OS_VERSION, device.system.substr(blank + 1));
    record.set(KEY_DEVICE_BRAND, device.maker);
    record.set(KEY_DEVICE_TYPE, device.model);
    record.set(KEY_DEVICE_MODEL, device.model);
  }
  record.set(KEY_LANGUAGE, Global::localization ? Global::localization->language() : device.language);
}

void AmplitudeTracker::AddPlayerData(Value& record) {
  const BasePlayer* const player = Global::basePlayer;
  // Without a player the record stays as it is and can still be sent.
  if (!player) return;
  AddUserData(record, KEY_USER_ID, Surroundings::coreId());
  AddUserData(record, KEY_USER_NICKNAME, player->getName());
  AddUserData(record, KEY_USER_GAME_SERVER, Surroundings::loginData()["name"].text());
  AddUserData(record, KEY_USER_LEVEL, std::to_string(player->getXPLevel()));
}

void AmplitudeTracker::SendTrackingEvent(const Value& record) {
  const std::string address = serviceSetting("event_api");
  // The key from the options has precedence; the service setting is only the fallback.
  std::string key = Surroundings::optionText("amplitude_api_key");
  if (key.empty()) key = serviceSetting("event_api_key");
  // With no address or no key the event is dropped without a message, and callers are not told.
  if (address.empty() || key.empty()) return;
  // One request carries one event: its JSON is a single form field beside the key.
  Reports::eventApi.send(
      {.address = address, .body = formEncoded({{"api_key", key}, {"event", writeJson(record)}})});
}

void AmplitudeTracker::send(std::string_view type, std::string_view property) {
  Value record = CreateEventData(type);
  // An empty property, as from an unknown sector or pack, adds nothing, and the event goes out
  // without it.
  if (!property.empty()) AddUserData(record, property, "true");
  SendTrackingEvent(record);
}

// Like send(), with the player's id, name, server and level added to the user properties. The
// given property is written last, so it would replace one of the same name.
void AmplitudeTracker::sendWithPlayer(std::string_view type, std::string_view property) {
  Value record = CreateEventData(type);
  AddPlayerData(record);
  if (!property.empty()) AddUserData(record, property, "true");
  SendTrackingEvent(record);
}

}  // namespace quennary
