#include "game/tutorial/tutorial.h"

#include <algorithm>

#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/space/combat/action_controller.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/explain/explanations.h"
#include "game/tutorial/screens/tutorial_screen.h"
#include "game/tutorial/script/tutorial_script.h"
#include "game/tutorial/talks/npc_story_talk.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr char kFirstFight[] = "tutorial_first_fight";
constexpr Duration kFlightPractice = 5s, kAfterInfo = 500ms, kTalkWatch = 500ms, kAfterAccountWindow = 1s;
constexpr int kMostFlightPractices = 3;
constexpr int kReadAfterFight = 2500;  // milliseconds

UITutorialScreen& screen() { return Global::gpuUI->get<UITutorialScreen>(); }

}  // namespace

UITutorial::UITutorial(BasePlayer& player) : player_(player) {
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    invincible_ = false;  // the server ends it with the login
    reset();
  });
  // With new information the current goal is shown anew.
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::REINIT, [this] {
    reset();
    if (!player_.isInTutorial()) Global::getMetrics()->tutorialBlock = false;  // of who played before
    resumeAfterAccountWindows();
  });
  // A screen that waits for a goal which is over must not open later.
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::TUTORIAL_END, [this] {
    waiting_.reset();
    showData_.reset();
    if (shownGoal_) hide();
    Global::getMetrics()->tutorialBlock = false;
  });
}

UITutorial::~UITutorial() = default;

UITutorial& UITutorial::get() { return Global::basePlayer->part<UITutorial>(); }

void UITutorial::reset() {
  stopCurrentScript();
  currentKey.clear();
  previousKey.clear();
  showData_.reset();
  waiting_.reset();
  login_.reset();
  hide();
}

void UITutorial::resumeAfterAccountWindows() {
  if (!Global::account) return;
  Global::account->windowHidden.connect(login_, [this](const std::string&) {
    Global::engine->clock.after(login_, kAfterAccountWindow, [this] {
      if (player_.isReady && talk_.empty() && !isVisible()) showWidthData();
    });
  });
}

// Scripts.

bool UITutorial::hasRunningScript() const { return currentScript && currentScript->isRunning(); }

void UITutorial::startScript(std::string key) {
  stopCurrentScript();
  currentKey = std::move(key);
  const auto& steps = Global::features->rows<TutorialStepRow>();
  const auto step = std::ranges::find(steps, currentKey, &TutorialStepRow::goal);
  if (step == steps.end() || !step->make) return;
  currentScript = step->make();
  currentScript->begin(currentKey);
}

void UITutorial::stopCurrentScript() {
  if (!currentScript) return;
  ITutorialScript& script = *ended_.emplace_back(std::move(currentScript));
  Global::engine->clock.after(scope_, 0s, [this] { ended_.clear(); });
  script.end();
}

// Talks and screens.

void UITutorial::setGodMode(bool on) {
  on = on && player_.isInTutorial();  // nobody else is granted it
  if (std::exchange(invincible_, on) != on) Global::requests->setGodMode(on);
}

void UITutorial::talk(Scope& scope, std::string_view id, Callback done) {
  afterTalk_.push_back(std::make_shared<quennary::Callback<>>(scope, std::move(done)));
  setGodMode(true);
  // A talk that is hidden or replaced drops its callback, so its window is watched too.
  talk_.reset();
  Global::engine->clock.every(talk_, kTalkWatch, [this] {
    if (!Global::gpuUI->get<UINpcStoryTalk>().isOpen()) endTalk();
  });
  // Who is still firing would shoot it away unread.
  const bool fighting = Global::world->part<ActionController>().isFighting();
  Global::gpuUI->get<UINpcStoryTalk>().startTalk(
      id, [this] { endTalk(); }, fighting ? kReadAfterFight : 0);
}

void UITutorial::endTalk() {
  talk_.reset();
  if (!isVisible()) setGodMode(false);
  for (const CallbackPtr<>& done : std::exchange(afterTalk_, {})) done->last();
}

bool UITutorial::isVisible() const {
  const auto* const open = Global::gpuUI ? Global::gpuUI->existing<UITutorialScreen>() : nullptr;
  return !screen_.empty() || (open && open->isOpen());
}

void UITutorial::hide() {
  screen_.reset();
  shownGoal_.reset();
  setGodMode(false);
  if (!Global::gpuUI) return;
  for (UIWindow* const open : std::initializer_list<UIWindow*>{Global::gpuUI->existing<UITutorialScreen>(),
                                                               Global::gpuUI->existing<UIFlyExplain>()})
    if (open) open->hide();
}

void UITutorial::defer(Request request, std::optional<Duration> delay) {
  request.ok = nullptr;
  showData_ = std::move(request);
  waiting_.reset();
  if (delay) Global::engine->clock.after(waiting_, *delay, [this] { showWidthData(); });
}

void UITutorial::showWidthData() {
  waiting_.reset();
  const auto request = std::exchange(showData_, std::nullopt);
  if (request && (request->infoOnly || !Achievements::get().isComplete(request->key)))
    show(request->key, request->infoOnly, request->context, request->force);
}

/// A goal's screen that gives way to one that only informs comes back after it.
void UITutorial::replaceScreen() {
  screen_.reset();
  if (auto goal = std::exchange(shownGoal_, std::nullopt); goal && !showData_) {
    goal->force = true;
    defer(*goal);
  }
}

void UITutorial::showInfo(const std::string& key) {
  replaceScreen();
  showContextScreen({.key = key, .infoOnly = true, .context = true});
}

void UITutorial::openScreen(const Request& request) {
  replaceScreen();
  if (!request.infoOnly) {
    showData_.reset();
    waiting_.reset();
    shownGoal_ = request;
  }
  setGodMode(true);
  Global::dispatcher->dispatch(InputCommandEvent::RESET, {});
  if (!request.context) return showGoalScreen(request);
  if (request.key != kFirstFight) return showContextScreen(request);
  Global::gpuUI->get<UIFlyExplain>().show([this, request] { practiseFlying(request, kMostFlightPractices); });
}

/// The next screen explains the guns, as soon as the player has tried anything.
void UITutorial::practiseFlying(const Request& request, int ticksLeft) {
  Global::engine->clock.after(screen_, kFlightPractice, [this, request, ticksLeft] {
    if (Global::keyboard->idleTime() >= kFlightPractice && ticksLeft > 1)
      practiseFlying(request, ticksLeft - 1);
    else
      showContextScreen(request);
  });
}

void UITutorial::showContextScreen(const Request& request) {
  screen().showContext(request.key, [this, request] { confirm(request); });
}

void UITutorial::showGoalScreen(const Request& request) {
  if (player_.isInTutorial()) Global::getMetrics()->tutorialBlock = true;
  if (!request.infoOnly) {
    stopCurrentScript();
    currentKey = request.key;
  }
  screen().showGoal(request.key, request.infoOnly, [this, request] { confirm(request); });
}

void UITutorial::confirm(const Request& request) {
  const Request confirmed = request;  // hiding frees the callback that holds it
  hide();
  if (!confirmed.infoOnly) {
    if (!confirmed.context) Global::getMetrics()->trackTutorial(confirmed.key, true);
    startScript(confirmed.key);
  }
  if (showData_ && waiting_.empty()) defer(*showData_, kAfterInfo);
  if (confirmed.ok) confirmed.ok();
}

}  // namespace quennary
