#pragma once

#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "base/scope.h"

namespace quennary {

class Engine;
class Settings;

/// Reports to the error log what went wrong on players' machines: what the game reports itself, and every
/// failure that was caught and survived. Nobody waits for an answer. Never hand it a password or its digest.
class Debug {
 public:
  /// `username` names the player, as soon as anybody knows one.
  Debug(Engine& engine, const Settings& settings, std::function<std::optional<std::string>()> username);
  ~Debug();

  /// Logs an error and sends a report, unless the last report was about the same error. Works from the first
  /// moment on; until there is somebody to send it to, it only logs.
  static void callErrorLog(const std::string& error, const std::string& stackTrace = {}, int logType = 1,
                           bool forced = false);
  /// For states that must not occur: logs and throws.
  [[noreturn]] static void error(const std::string& message);

 private:
  void post(const std::string& error, const std::string& stackTrace, int logType);

  Engine& engine_;
  const Settings& settings_;
  std::function<std::optional<std::string>()> username_;
  std::string last_;
  std::mutex caughtLock_;
  std::vector<std::string> caught_;  // also on other threads, so they wait for the next frame
  Scope scope_;
};

}  // namespace quennary
