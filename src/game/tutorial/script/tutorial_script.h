#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/clock.h"
#include "game/tutorial/lesson_effects.h"
#include "game/tutorial/script/entity_guide.h"

namespace quennary {

class BasicStationScreen;
class StationUI;

/// The base of the scripts, each of which leads through one goal. UITutorial makes one, starts it once and
/// ends it once. Whatever is registered with `scope_` ends with it, and so do the arrows and blocks of
/// `guide_` and those on the station's screens; exit() undoes only what lies outside the script.
///
/// The ship can be lost, docked or elsewhere at any moment. So a script says in each tick() what is to be
/// seen now, and keeps no entity between two of them.
class ITutorialScript {
 public:
  static constexpr Duration kTick = 250ms;

  virtual ~ITutorialScript() = default;

  void begin(std::string goal);
  /// Does nothing the second time. A script may call it itself.
  void end();
  bool isRunning() const { return running_; }

 protected:
  virtual void start() {}
  /// Right after start() and then four times a second, until the goal is complete.
  virtual void tick() {}
  /// Once for each screen of the station that is shown, also for the one that is there at the start. Most
  /// goals lie in space, so it leads there.
  virtual void onStationScreen(StationUI& station, BasicStationScreen& screen, std::string_view id);
  virtual void exit() {}

  /// The key that the script was started for.
  const std::string& goal() const { return goal_; }
  /// Asks the server to complete the goal, and again every few seconds until it has. Later calls do nothing.
  void completeGoal(int free = 1);
  void after(Duration delay, std::function<void()> action);

  EntityGuide guide_;
  Scope scope_;

 private:
  void step();

  std::string goal_;
  std::weak_ptr<const void> screen_;  // the last one that onStationScreen() was called for
  bool running_ = false, completing_ = false;
};

/// The base of goals that are reached in the station or by docking: it leads there from space, and inside it
/// points at nothing.
class StationScript : public ITutorialScript {
 protected:
  void tick() override { guide_.toStation(); }
  void onStationScreen(StationUI&, BasicStationScreen&, std::string_view /*id*/) override {}
};

/// The row of a goal: its script, if it has one, and what it changes elsewhere meanwhile. For example
/// `features.add(tutorialStep<MoneySectorTutorial>("t_money_1", {LessonEffect::closesStation}))`.
struct TutorialStepRow {
  std::string_view goal;
  std::vector<LessonEffect> effects;
  std::unique_ptr<ITutorialScript> (*make)() = nullptr;
};

template <class Script>
TutorialStepRow tutorialStep(std::string_view goal, std::vector<LessonEffect> effects = {}) {
  return {goal, std::move(effects),
          []() -> std::unique_ptr<ITutorialScript> { return std::make_unique<Script>(); }};
}

}  // namespace quennary
