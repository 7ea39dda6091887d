/*
 * Puts the tutorial together for the rest of the program. The player-bound controller is added
 * first, then the steps, the console commands, the lessons and a console value, and finally
 * samples that open single tutorial screens by themselves. Samples and commands hold only lambdas,
 * so the screens, the player and the controller are looked up when one of them is used, not during
 * installation.
 */
#include "display/console.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"
#include "game/tutorial/explain/explanations.h"
#include "game/tutorial/follow_command.h"
#include "game/tutorial/lessons/lessons.h"
#include "game/tutorial/steps/steps.h"
#include "game/tutorial/tutorial.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

// Between them they show every film.
constexpr const char* kSampleGoals[] = {"tutorial_mine_moonstone_30",   "tutorial_transfer_moonstone_30",
                                        "tutorial_refine_moonstone_30", "tutorial_install_ammo",
                                        "tutorial_use_jumpgate",        "tutorial_destroy_pirateoutpost",
                                        "tutorial_fightgroup_tutorial"};
constexpr const char* kSampleContexts[] = {
    "tutorial_first_fight",   "healthbar",         "galaxymap",    "daily_dp",
    "defend_outpost2",        "sector_fg_warning", "storm_sector", "first_vs",
    "tutorial_change_mission"};

// Fits screens whose show() needs no argument. The type chooses the screen, so
// explanationSample<UIFlyExplain>("flying") gives the sample tutorial.flying.
template <class Screen>
Sample explanationSample(std::string name) {
  return {"tutorial." + name, [] { Global::gpuUI->get<Screen>().show(); }};
}

void addTutorialSamples(Features& features) {
  // The lambda copies key, because the loop variable ends with each pass while the sample is run
  // later.
  for (const std::string key : kSampleGoals)
    features.add(
        Sample{"tutorial." + key, [key] { Global::gpuUI->get<UITutorialScreen>().showGoal(key, true, {}); }});
  for (const std::string key : kSampleContexts)
    features.add(
        Sample{"tutorial." + key, [key] { Global::gpuUI->get<UITutorialScreen>().showContext(key, {}); }});
  features.add(Sample{"tutorial.story", [] { Global::gpuUI->get<UITutorialStory>().show({}); }});
  features.add(explanationSample<UIFlyExplain>("flying"));
  features.add(explanationSample<UINukeExplain>("bombs"));
  features.add(explanationSample<UIProductionTutorialStart>("production"));
  // Needs its own lambda, since the helper cannot pass the true that sets this sample apart from
  // tutorial.production.
  features.add(
      Sample{"tutorial.factory", [] { Global::gpuUI->get<UIProductionTutorialStart>().show(true); }});
  features.add(explanationSample<UIRobotsExplain>("bots"));
  features.add(explanationSample<UIDominationExplain>("domination"));
  features.add(explanationSample<UIUpgradeShipExplain>("upgrade"));
}

/// The server's goal, and the goal whose script runs.
Value tutorialState() {
  // UITutorial is a player part, so without a player the value stays empty and the controller is
  // not asked.
  if (!Global::basePlayer) return {};
  const UITutorial& controller = UITutorial::get();
  return Value::object({{"goal", Achievements::get().getGoals()[0].name()},
                        {"step", controller.hasRunningScript() ? controller.getCurrentStep() : ""},
                        {"active", Global::basePlayer->isInTutorial()}});
}

void addShowCommand(Console& console) {
  console.addQuick("tutorial show|start KEY", [](const Console::Words& words) -> Console::Result {
    // For "tutorial start tutorial_install_ammo" the words are start and the goal, so fewer than
    // two mean that the key is missing.
    if (words.size() < 2 || !Global::basePlayer) return {"this needs a goal and a player", false};
    // Any first word but start ends up in show.
    if (words[0] == "start")
      UITutorial::get().startScript(words[1]);
    else
      UITutorial::get().show(words[1]);
    return {};
  });
}

}  // namespace

void installTutorial(Features& features) {
  features.add(playerPart<UITutorial>());
  installFirstFight(features);
  installArrivalSteps(features);
  installPirateSteps(features);
  installMoonstoneSteps(features);
  installStationSteps(features);
  features.add(ConsoleCommands{addFollowCommands});
  features.add(ConsoleCommands{addShowCommand});
  installLessons(features);
  features.add(ConsoleValue{"tutorial", tutorialState});
  addTutorialSamples(features);
}

}  // namespace quennary
