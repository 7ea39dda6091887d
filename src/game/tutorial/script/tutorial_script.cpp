#include "game/tutorial/script/tutorial_script.h"

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/progress/achievements/achievements.h"
#include "game/station/frame/basic_station_screen.h"
#include "game/station/frame/station_ui.h"
#include "game/tutorial/script/station_marks.h"

namespace quennary {
namespace {

constexpr Duration kAskAgain = 5s;

}  // namespace

void ITutorialScript::begin(std::string goal) {
  goal_ = std::move(goal);
  running_ = true;
  Global::engine->clock.every(scope_, kTick, [this] { step(); });
  start();
  if (running_) step();
}

void ITutorialScript::end() {
  if (!std::exchange(running_, false)) return;
  scope_.reset();
  guide_.clear();
  releaseStation();
  exit();
}

void ITutorialScript::onStationScreen(StationUI& station, BasicStationScreen&, std::string_view) {
  markWayOut(station);
}

void ITutorialScript::step() {
  // Nothing of it may be seen under the talk and screen of the next goal.
  if (Achievements::get().isComplete(goal_)) return end();
  tick();
  StationUI* const station = StationUI::current();
  BasicStationScreen* const screen = station ? station->getCurrentScreen() : nullptr;
  if (!running_ || !screen || screen_.lock().get() == screen) return;
  screen_ = std::shared_ptr<const void>(screen->shared_from_this(), screen);
  onStationScreen(*station, *screen, station->getCurrentScreenID().text());
}

void ITutorialScript::completeGoal(int free) {
  if (std::exchange(completing_, true)) return;
  const auto ask = [this, free] {
    if (!Achievements::get().isComplete(goal_)) Global::requests->skipAchievement(goal_, free);
  };
  ask();
  Global::engine->clock.every(scope_, kAskAgain, ask);
}

void ITutorialScript::after(Duration delay, std::function<void()> action) {
  Global::engine->clock.after(scope_, delay, std::move(action));
}

}  // namespace quennary
