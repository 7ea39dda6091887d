#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/clock.h"

namespace quennary {

class BasePlayer;
class ITutorialScript;

/// Leads from a goal of the server to the script that guides through it: `UITutorial::get()`. Between the two
/// there may be a wait for the client, a talk and a screen; routing.cpp decides which. At most one script
/// runs and one screen is open. The ship is invincible during talks and screens, and only then.
class UITutorial {
 public:
  using Callback = std::function<void()>;

  explicit UITutorial(BasePlayer& player);
  ~UITutorial();
  static UITutorial& get();

  /// `infoOnly`: the screen's OK starts no script. `context`: it explains the key instead of announcing a
  /// goal. `force`: without talk or delay. `ok` is dropped if the screen has to wait.
  void show(std::string key, bool infoOnly = false, bool context = false, bool force = false,
            Callback ok = {});
  /// A context screen that only informs, at once and without invincibility.
  void showInfo(const std::string& key);
  /// Shows the screen that was put off, if there is one.
  void showWidthData();
  /// Closes the screen; the script runs on.
  void hide();
  bool isVisible() const;
  /// Plays a talk, during which the ship is invincible. `done` also runs if another talk replaces this one.
  void talk(Scope& scope, std::string_view id, Callback done);

  void startScript(std::string key);
  void stopCurrentScript();
  bool hasRunningScript() const;
  const std::string& getCurrentStep() const { return currentKey; }
  void reset();

  // No caller in the game.
  ITutorialScript* getCurrentScript() const { return hasRunningScript() ? currentScript.get() : nullptr; }

 private:
  struct Request {
    std::string key;
    bool infoOnly = false, context = false, force = false;
    Callback ok = {};
    bool repeat = false;  // the call before had the same key
  };
  struct Routing;

  void defer(Request request, std::optional<Duration> delay = {});
  void openScreen(const Request& request);
  void showContextScreen(const Request& request);
  void showGoalScreen(const Request& request);
  void practiseFlying(const Request& request, int ticksLeft);
  void replaceScreen();
  void confirm(const Request& request);
  void resumeAfterAccountWindows();
  void endTalk();
  void setGodMode(bool on);

  BasePlayer& player_;
  std::string currentKey, previousKey;
  std::unique_ptr<ITutorialScript> currentScript;
  std::vector<std::unique_ptr<ITutorialScript>> ended_;  // kept for a frame: one may have ended itself
  std::optional<Request> showData_;                      // the screen that was put off
  std::optional<Request> shownGoal_;                     // the open screen, if its OK starts a script
  bool invincible_ = false;
  std::vector<CallbackPtr<>> afterTalk_;
  Scope waiting_, talk_, screen_, login_, scope_;
};

}  // namespace quennary
