#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/clock.h"
#include "base/signal.h"
#include "base/value.h"
#include "game/assets/storage/content_store.h"

namespace quennary {

class Engine;
class Game;

/// Leads the player from the click into the game, one wait after another. startup.cpp has them all as one
/// list: what each waits for, what the player sees meanwhile, how long that may take and what happens then.
/// Whoever comes back after a pause or a lost connection takes the same way from further down.
class Startup {
 public:
  /// What becomes of a step that fails, or takes too long.
  enum class OnFailure {
    goOn,       ///< the game can do without
    retry,      ///< a window with a button that repeats the step; it goes on if that ends after all
    reconnect,  ///< a window with a button that leads to the game server anew
    ownDialog   ///< the step has windows of its own
  };

  Startup(Engine& engine, Game& game);

  void begin();
  /// Goes on from this step, whichever was running.
  void goTo(std::string_view step);
  /// Stops waiting for a connection that has been closed.
  void halt();
  bool passed(std::string_view step) const { return now_ > find(step); }
  bool at(std::string_view step) const { return now_ == find(step); }
  bool finished() const;

  /// When things happened, in milliseconds since the program was started, and how long each step took.
  Value times() const;
  void note(std::string_view moment);

 private:
  struct Step;
  static const std::vector<Step>& steps();
  static size_t find(std::string_view step);
  void goTo(size_t step);
  void failAfter(Duration timeout);
  void showDownloads();
  /// Of the content, as soon as it is known where that is: before it is known whether the game may go on.
  void askVersion();
  /// The account's windows are shipped with the program, so they load while the servers are asked.
  void loadWindows();

  // For the steps.
  void done();
  void failed(const std::string& why);
  void part(double part);
  void showPart(double part);
  std::function<void()> then() {
    return [this] { done(); };
  }
  std::function<void()> anyCame();
  std::function<void(bool)> check(const char* why) {
    return [this, why](bool good) {
      if (good)
        done();
      else
        failed(why);
    };
  }

  Engine& engine_;
  Game& game_;
  size_t now_ = 0;
  double began_ = 0, parts_ = 0, shownPart_ = 0;  // the parts are of the current step
  DownloadShare downloaded_;
  std::vector<double> took_;
  Value moments_ = Value::object();
  bool downloading_ = false, failed_ = false;
  bool restoring_ = false;  // what the graphics card has lost
  bool windowsReady_ = false, windowsLost_ = false, versionKnown_ = false;
  Signal<bool> windowsLoaded_;
  Signal<> versionCame_;
  Scope step_, timeout_, watch_, downloads_, windows_, asking_;
};

}  // namespace quennary
