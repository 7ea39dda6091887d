#pragma once

#include <string>
#include <string_view>

#include "base/value.h"
#include "game/services/analytics/amplitude_names.h"

namespace quennary {

/// Sends single events to the event API (settings "event_api" and "event_api_key"). A caller makes a record,
/// adds to it and sends it, or takes one of the short forms. Every call is safe at any time; without a key
/// nothing is sent.
struct AmplitudeTracker : AmplitudeNames {
  static constexpr int EVENT_ID_START = 1'000'000;

  static Value CreateEventData(std::string_view type);
  static void AddUserData(Value& record, std::string_view key, std::string_view value);
  static void AddEventPropData(Value& record, std::string_view key, std::string_view value);
  static void AddEventData(Value& record, std::string_view key, std::string_view value);
  static void AddClientData(Value& record);
  /// The user properties "user_id", "nickname", "gameserver" and "player_level".
  static void AddPlayerData(Value& record);
  static void SendTrackingEvent(const Value& record);

  /// An event with at most one user property, which is "true".
  static void send(std::string_view type, std::string_view property = {});
  /// The same with the player's data.
  static void sendWithPlayer(std::string_view type, std::string_view property = {});
  /// A numbered step of the tutorial, here and to the collector.
  static void sendTutorialStep(int step);

  // The user properties that stand for things; empty for sectors and packs that have none.
  static std::string sectorProperty(std::string_view displayName);
  static std::string partProperty(std::string_view itemTypeName);
  static std::string packProperty(std::string_view pack);
};

}  // namespace quennary
