#pragma once

#include <string>
#include <string_view>

#include "base/signal.h"
#include "game/services/service_kit.h"

namespace quennary {

class Clock;

/// Push messages (settings "push_app_id" and "push_project"): keeps the device's token, tells it to the game
/// server and tags the device with a few facts of the player.
///
/// Kit "push": available, enabled, start, register, setTags {tags}. Its events: tokenRegistered {token},
/// tokenFailed {id, message}, foreground and resumed {type, payload, badge, title}, and others for the log.
class EasyPushNotification {
 public:
  explicit EasyPushNotification(Clock& clock) : clock_(clock) {}

  void init(bool autoRegister = true);
  bool areNotificationsEnabled() const { return kit_.call("enabled").flag(); }
  const std::string& getDeviceToken() const { return deviceToken; }  ///< empty without one
  /// Tells the game server which client this is, also when there is no token.
  void registerDevice();
  void setOneSignalTags(const Value& tags) const;
  void addPlayerTags() const;

  Signal<> DeviceTokenRegistered;

 private:
  void registerForNotifications();
  void heard(std::string_view event, const Value& data);

  Clock& clock_;
  const ServiceKit kit_{"push"};
  std::string deviceToken;
  Scope scope_;
};

}  // namespace quennary
