/*
 * Registers the tutorial's screens as samples, each of which opens its window directly and so goes
 * round the rules of UITutorial::show(). The callbacks are empty, so the OK button only closes the
 * window.
 */
#include "game/tutorial/screens/samples.h"

#include "game/core/features.h"
#include "game/core/global.h"
#include "game/tutorial/screens/tutorial_screen.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

// Between them they show every film.
constexpr const char* kSampleGoals[] = {"tutorial_mine_moonstone_30",   "tutorial_transfer_moonstone_30",
                                        "tutorial_refine_moonstone_30", "tutorial_install_ammo",
                                        "tutorial_use_jumpgate",        "tutorial_destroy_pirateoutpost",
                                        "tutorial_fightgroup_tutorial"};
// These open through showContext(), which picks other texts and pictures than showGoal() does.
constexpr const char* kSampleContexts[] = {
    "tutorial_first_fight",   "healthbar",         "galaxymap",    "daily_dp",
    "defend_outpost2",        "sector_fg_warning", "storm_sector", "first_vs",
    "tutorial_change_mission"};

}  // namespace

void addTutorialScreenSamples(Features& features) {
  // The lambda copies the key, which ends with each turn of the loop. Passing true shows the
  // button without its delay.
  for (const std::string key : kSampleGoals)
    features.add(
        Sample{"tutorial." + key, [key] { Global::gpuUI->get<UITutorialScreen>().showGoal(key, true, {}); }});
  for (const std::string key : kSampleContexts)
    features.add(
        Sample{"tutorial." + key, [key] { Global::gpuUI->get<UITutorialScreen>().showContext(key, {}); }});
  features.add(Sample{"tutorial.story", [] { Global::gpuUI->get<UITutorialStory>().show({}); }});
}

}  // namespace quennary
