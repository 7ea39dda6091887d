#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "base/clock.h"
#include "game/core/remote_options.h"

namespace quennary {

class Http;
class Settings;
class LoadingScreen;

/// This program's version, and what the operators say about it: whether it may still play, whether the
/// servers are down, and the remote options that other parts of the game read. Asked at each start and after
/// each pause.
class Version {
 public:
  static constexpr int GAME_VERSION = 1001177;
  /// "1.1.177"
  static std::string readable(int version = GAME_VERSION);

  enum class Result { goOn, update = 2, maintenance = 3 };

  Version(Clock& clock, Http& http, Settings& settings, LoadingScreen& screen);
  ~Version();

  /// Calls back once, however often the player has to try again: nobody plays without an answer.
  void validateVersionAndStartup(std::function<void(Result)> done);

  /// The remote option; false, with a report, when there is none.
  Value getOption(std::string_view key) const;
  bool hasOption(std::string_view key) const { return options_.find(key) != nullptr; }
  const RemoteOptions& options() const { return options_; }
  /// An option that is a link. Empty unless it is an http or https address.
  std::string address(std::string_view key) const;
  bool isReviewVersion() const { return options_.number("review_version") == GAME_VERSION; }
  /// The oldest version that may still play on this kind of device.
  int getVersion() const;

  // No caller in the game.
  bool hasLoaded() const { return loaded_; }

 private:
  void ask();
  void answered(const std::string& file);
  void nobodyAnswers();
  void failed();
  void askToRetry();
  Result judge() const;

  Clock& clock_;
  Http& http_;
  Settings& settings_;
  LoadingScreen& screen_;
  std::function<void(Result)> done_;
  RemoteOptions options_;
  bool loaded_ = false;
  int retries_ = 0;
  Scope request_;
};

}  // namespace quennary
