#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/scope.h"

namespace quennary {

class BaseAnalyticsEvent;

/// A service that takes the events of the catalogue.
class IAnalyticsController {
 public:
  virtual ~IAnalyticsController() = default;
  virtual void init() = 0;
  virtual void disconnect() = 0;
  virtual void track(BaseAnalyticsEvent& event) = 0;
};

/// Hands every event of the catalogue to each of its controllers.
class AnalyticsManager {
 public:
  static AnalyticsManager& instance();

  /// The settings and the connection exist: events are sent from now on.
  void init();
  void disconnect();
  void track(BaseAnalyticsEvent& event);

 private:
  AnalyticsManager();
  std::vector<std::unique_ptr<IAnalyticsController>> controllers_;
};

/// Completes events and posts each at once to the collector (settings "collector" and "collector_key"). The
/// user id is kept on the device and by the game server, whose copy wins at each login, so that an account is
/// one user on all its devices.
class DeltaDNAController final : public IAnalyticsController {
 public:
  void init() override;
  void disconnect() override;
  void track(BaseAnalyticsEvent& event) override;

  static std::string getOS();
  static std::string getDeviceType();
  static std::string platform();
  /// As the collector has always got it: only the month is padded.
  static std::string timestamp(int64_t utcMilliseconds);

 private:
  const std::string& userId();

  std::string url_, userId_, sessionId_;
  Scope scope_;
};

}  // namespace quennary
