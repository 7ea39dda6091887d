#include "game/core/debug.h"

#include <fmt/format.h>

#include <stdexcept>
#include <utility>

#include "base/failure.h"
#include "base/log.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/settings.h"
#include "game/core/version.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr int kUncaught = 0;

}  // namespace

Debug::Debug(Engine& engine, const Settings& settings, std::function<std::optional<std::string>()> username)
    : engine_(engine), settings_(settings), username_(std::move(username)) {
  setFailureHook([this](const std::string& message) {
    const std::lock_guard lock(caughtLock_);
    caught_.push_back(message);
  });
  engine.frame.connect(scope_, [this](double) {
    std::vector<std::string> caught;
    {
      const std::lock_guard lock(caughtLock_);
      caught.swap(caught_);
    }
    for (const std::string& message : caught) callErrorLog(message, {}, kUncaught);
  });
}

Debug::~Debug() { setFailureHook(nullptr); }

void Debug::callErrorLog(const std::string& error, const std::string& stackTrace, int logType, bool forced) {
  logError("report", "{}{}{}", error, stackTrace.empty() ? "" : ": ", stackTrace);
  Debug* const debug = Global::debug;
  if (!debug || debug->settings_.site.empty() || (!forced && error == debug->last_)) return;
  debug->last_ = error;
  debug->post(error, stackTrace.empty() ? error : stackTrace, logType);
}

void Debug::error(const std::string& message) {
  logError("error", "{}", message);
  throw std::runtime_error(message);
}

void Debug::post(const std::string& error, const std::string& stackTrace, int logType) {
  const Device& device = Device::current();
  const std::string model = device.model.empty() ? "unknown" : device.model;
  std::vector<std::pair<std::string, std::string>> fields{
      {"error", error},
      {"appversion", std::to_string(Version::GAME_VERSION)},
      {"stacktrace", stackTrace},
      {"apptime", fmt::format("{}", runningSeconds() / 60)},
      {"logType", std::to_string(logType)},
      {"model", device.touch ? model : "pc"}};
  if (const auto username = username_()) fields.emplace_back("username", *username);
  engine_.http.send(scope_,
                    {.address = settings_.site + "/service/errorlog.php",
                     .body = formEncoded(fields),
                     .headers = {{"pragma", "no-cache"}}},
                    [](const HttpReply& reply) {
                      if (!reply.good()) logInfo("report", "nobody took the report: {}", reply.error);
                    });
}

}  // namespace quennary
