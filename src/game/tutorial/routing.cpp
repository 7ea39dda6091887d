/*
 * Decides what becomes of a tutorial key: a screen, a script, a story, a later try or nothing at
 * all. show() packs the call into a request, looks up its route and runs the rules in the order of
 * kRules until one returns true. Rules may change the request for those after them, and several
 * put it off with tutorial.defer(), having first changed something that lets it past them next
 * time. What has to outlast a call is kept in UITutorial, such as currentKey and previousKey.
 */
#include <algorithm>

#include "game/connection/requests.h"
#include "game/core/debug.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/social/chat/ui_chat_main.h"
#include "game/space/travel/jump.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/screens/tutorial_screen.h"
#include "game/tutorial/talks/npc_story_talk.h"
#include "game/tutorial/tutorial.h"
#include "game/windows/roots/ui_controller_gpu.h"

// What UITutorial::show() does with a key: kRoutes says how each key differs from a plain goal, and the first
// of Routing's rules that applies handles the call.
namespace quennary {
namespace {

enum class Road : uint8_t {
  goalScreen,
  contextScreen,
  script,              ///< at once, without a screen
  scriptUnlessForced,  ///< the same, but a forced call shows the screen
  onlyForced,
  story,
};

struct Route {
  std::string_view key;
  Road road = Road::goalScreen;
  Duration delay = 0s;  ///< before a screen that is not forced
};
constexpr Route kRoutes[] = {
    {"tutorial_first_fight", Road::contextScreen},
    {"tutorial_jump_home", Road::script},
    {"tutorial_enter_username", Road::script},
    {"tutorial_change_mission", Road::scriptUnlessForced},
    {"t_money_1", Road::script},
    {"t_money_2", Road::script},
    {"t_money_3", Road::script},
    {"tutorial_fly_to_moonstone_sector", Road::script},
    {"tutorial_fly_to_station", Road::script},
    {"tutorial_speed_up_refine", Road::script},
    {"tutorial_produce_repairkit", Road::script},
    {"tutorial_speed_up_production", Road::script},
    {"tutorial_enter_station", Road::goalScreen, 3s},
    {"tutorial_enter_station_2", Road::script},
    {"tutorial_redrock_mission", Road::script},
    {"tutorial_show_fightgroups", Road::script},
    {"tutorial_fightgroup_fly_to_station", Road::goalScreen, 1s},
    {"tutorial_pvp_tutorial", Road::contextScreen},
    {"tutorial_hivespawn_info", Road::story},
    {"destroy_outpost", Road::onlyForced},
    {"destroy_outpost2", Road::onlyForced},
};
/// Steps that are explained when they are over, before the screen of the next goal.
constexpr std::string_view CONTEXT_STEPS[] = {"build_repairkit"};
// Used for the second deferral in waitForClient(), made once CLIENT_READY has come.
constexpr Duration kAfterReady = 3s;

// A key without a row gets the defaults of Route, which are the goal screen and no delay.
Route routeOf(std::string_view key) {
  const auto found = std::ranges::find(kRoutes, key, &Route::key);
  return found == std::end(kRoutes) ? Route{} : *found;
}

bool headsForSpace() { return Global::gamestate->isInTargetState(GAMESTATE_SPACE); }

}  // namespace

/// Each rule returns whether it has handled the call.
struct UITutorial::Routing {
  UITutorial& tutorial;
  // The rules alter this copy. It has to be declared before route, whose initialiser reads
  // request.key.
  Request request;
  const Route route = routeOf(request.key);

  // Holds while currentKey is a context step and the call asks for another key. explainLastStep()
  // ends this by emptying currentKey.
  bool followsContextStep() const {
    return request.key != tutorial.currentKey && std::ranges::count(CONTEXT_STEPS, tutorial.currentKey) > 0;
  }

  bool refuseEmptyKey() {
    if (request.key.empty()) Debug::callErrorLog("tutorial opened with empty goal key");
    return request.key.empty();
  }

  // previousKey is cleared so that the same key does not count as a repeat when it comes back.
  // Otherwise tellStory() would pass over a story that has not been shown.
  bool waitForClient() {
    if (tutorial.player_.isReady || !headsForSpace()) return false;
    tutorial.previousKey.clear();
    if (request.infoOnly && tutorial.showData_) return true;  // it must not take the place of a goal
    tutorial.defer(request);
    // The listener takes its own copy of the request, because this Routing lives only as long as
    // the call of show().
    Global::dispatcher->addEventListener(
        tutorial.waiting_, ReadyEvent::CLIENT_READY,
        [&tutorial = tutorial, request = request] { tutorial.defer(request, kAfterReady); });
    return true;
  }

  // Returns false so that the next rules still run. It comes after waitForClient(), so a call that
  // has to wait leaves the chat open.
  bool closeChat() {
    if (UIChatMain* const chat = UIChatMain::current()) chat->closeTop();
    return false;
  }

  // A story key comes here twice. The first time it opens the story, whose callback sets
  // previousKey and calls show() again. That call is a repeat, so this rule declines and
  // endStory() can finish the key.
  bool tellStory() {
    if (route.road != Road::story || request.repeat) return false;
    tutorial.hide();
    tutorial.stopCurrentScript();
    Global::gpuUI->get<UITutorialStory>().show([&tutorial = tutorial, key = request.key] {
      tutorial.previousKey = key;
      tutorial.show(key);
    });
    return true;
  }

  // The request is put off with force set, which keeps this rule from playing the talk again and
  // also gets it past delay() and refuseUnforced(). No intro is played while a context step is
  // still to be explained.
  bool playIntro() {
    const std::string talk = request.key + "_intro";
    if (!headsForSpace() || request.infoOnly || request.context || request.force) return false;
    if (followsContextStep() || !UINpcStoryTalk::hasDialog(talk)) return false;
    request.force = true;
    tutorial.defer(request);
    Global::world->part<Jump>().afterJump(tutorial.waiting_, [&tutorial = tutorial, talk] {
      tutorial.talk(tutorial.waiting_, talk, [&tutorial] { tutorial.showWidthData(); });
    });
    return true;
  }

  bool endStory() {
    if (route.road == Road::story) Global::requests->skipAchievement(request.key, 1);
    return route.road == Road::story;
  }

  // Returning true without doing anything drops the call.
  bool refuseUnforced() { return route.road == Road::onlyForced && !request.force; }

  bool startAtOnce() {
    if (route.road != Road::script && (route.road != Road::scriptUnlessForced || request.force)) return false;
    if (tutorial.shownGoal_) tutorial.hide();  // the server has gone on without the screen's OK
    tutorial.startScript(request.key);
    return true;
  }

  // For example, tutorial_enter_station is put off for 3 s with force set, so the second call
  // skips this rule and can reach its screen.
  bool delay() {
    if (route.delay == 0s || request.infoOnly || request.force) return false;
    request.force = true;
    tutorial.defer(request, route.delay);
    return true;
  }

  // Taking the key out of currentKey makes followsContextStep() false, so the deferred request is
  // not held up here again. That request carries no force, so an intro may still come before its
  // screen.
  bool explainLastStep() {
    if (!followsContextStep() || request.context || route.road == Road::contextScreen) return false;
    tutorial.openScreen({.key = std::exchange(tutorial.currentKey, {}), .infoOnly = true, .context = true});
    tutorial.defer({.key = request.key, .infoOnly = request.infoOnly});
    return true;
  }

  bool openScreen() {
    request.context = request.context || route.road == Road::contextScreen;
    tutorial.openScreen(request);
    return true;
  }
};

void UITutorial::show(std::string key, bool infoOnly, bool context, bool force, Callback ok) {
  static constexpr bool (Routing::*kRules[])() = {
      &Routing::refuseEmptyKey, &Routing::waitForClient,   &Routing::closeChat,      &Routing::tellStory,
      &Routing::playIntro,      &Routing::endStory,        &Routing::refuseUnforced, &Routing::startAtOnce,
      &Routing::delay,          &Routing::explainLastStep, &Routing::openScreen,
  };
  if (key == "galaxymap") AmplitudeTracker::sendTutorialStep(26);
  // previousKey takes the new key whatever the rules do later. The comparison has to come before
  // key is moved into the request.
  const bool repeat = std::exchange(previousKey, key) == key;
  Routing routing{*this, {std::move(key), infoOnly, context, force, std::move(ok), repeat}};
  for (const auto rule : kRules)
    if ((routing.*rule)()) return;
}

}  // namespace quennary
