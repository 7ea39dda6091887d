#include "game/core/version.h"

#include <fmt/format.h>

#include "game/core/debug.h"
#include "game/core/loading_screen.h"
#include "game/core/settings.h"
#include "platform/addresses.h"
#include "platform/device.h"
#include "platform/http.h"
#include "platform/window.h"

namespace quennary {
namespace {

constexpr Duration kPatience = 3s;
constexpr int kRetries = 4;

}  // namespace

std::string Version::readable(int version) {
  return fmt::format("{}.{}.{}", version / 1'000'000 % 1000, version / 1000 % 1000, version % 1000);
}

Version::Version(Clock& clock, Http& http, Settings& settings, LoadingScreen& screen)
    : clock_(clock), http_(http), settings_(settings), screen_(screen) {}
Version::~Version() = default;

void Version::validateVersionAndStartup(std::function<void(Result)> done) {
  done_ = std::move(done);
  screen_.hideError();
  screen_.setStatus("Checking for updates...");
  ask();
}

void Version::ask() {
  request_.reset();
  clock_.after(request_, kPatience, [this] { nobodyAnswers(); });
  // A server that was started anew may have moved.
  settings_.load(http_, request_, [this](bool known) {
    if (!known) return failed();
    const int64_t fresh = wallMilliseconds() % 100 + 1;
    http_.send(
        request_,
        {.address = fmt::format("{}?{}", settings_.options, fresh), .headers = {{"pragma", "no-cache"}}},
        [this](const HttpReply& reply) {
          if (reply.good() && RemoteOptions::plausible(reply.body))
            answered(reply.body);
          else
            failed();
        });
  });
}

void Version::nobodyAnswers() {
  if (retries_ < kRetries) {
    screen_.setStatus("Update server unavailable! Attempt:" + std::to_string(++retries_));
    return ask();
  }
  request_.reset();
  screen_.setStatus("Update server unavailable! Please, try again later", true);
  askToRetry();
}

void Version::failed() {
  request_.reset();
  screen_.display();
  screen_.setStatus("Update server unavailable");
  askToRetry();
}

void Version::askToRetry() {
  const auto retry = [this] {
    screen_.hideError();
    screen_.setStatus("Checking for updates...");
    ask();
  };
  screen_.displayError("No Internet-Connection", "Please make sure you have an active Internet-Connection.",
                       "Retry", retry);
}

void Version::answered(const std::string& file) {
  request_.reset();
  retries_ = 0;
  screen_.setStatus("Requesting Updates");
  options_ = RemoteOptions(file);
  loaded_ = true;
  if (const auto done = std::exchange(done_, nullptr)) done(judge());
}

Version::Result Version::judge() const {
  constexpr const char* kMaintenance[] = {"maintenance_web", "maintenance_android", "maintenance_ios",
                                          "maintenance_ios"};
  if (options_.on(kMaintenance[int(Device::current().kind)])) return Result::maintenance;
  return GAME_VERSION < getVersion() ? Result::update : Result::goOn;
}

int Version::getVersion() const {
  switch (Device::current().kind) {
    case Device::Kind::web:
      return 0;
    case Device::Kind::android:
      return options_.number("min_android_version");
    default:
      return options_.number("min_ios_version");
  }
}

Value Version::getOption(std::string_view key) const {
  if (const Value* value = options_.find(key)) return *value;
  Debug::callErrorLog("Version no options", fmt::format("key: {}", key));
  return false;
}

std::string Version::address(std::string_view key) const {
  const std::string address = getOption(key).text();
  return WebAddress::read(address) ? address : std::string();
}

}  // namespace quennary
