#include "game/tutorial/script/outpost_guide.h"

#include "game/core/global.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/settings/settings_controller.h"
#include "game/space/outposts/outpost.h"
#include "game/space/outposts/outpost_menu.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/script/entity_guide.h"
#include "game/tutorial/script/newest.h"
#include "game/tutorial/tutorial.h"
#include "rules/outposts.h"

namespace quennary {

OutPost* OutpostGuide::current() { return newest<OutPost>(); }

bool OutpostGuide::isInPirateSector() {
  return Global::world->sector.getCurrent()->getNPCStrategy() == "pirate#";
}

bool OutpostGuide::conquer(std::string_view hintAtRuins) {
  OutPost* const outpost = current();
  if (!outpost) return false;
  if (outpost->getModel().getShield() <= 0 && !outpost->getModel().isUnderConstruction()) {
    if (!std::exchange(sawRuins_, true))
      Global::getMetrics()->trackTutorial("tutorial_destroy_pirateoutpost", false, "_BuildHelp");
    outpost->getMenu().showHelp();
    const bool far = EntityGuide::distanceTo(*outpost) > outpost_rules::kReach;
    guide_.toEntity(*outpost, far ? kBuildHint : hintAtRuins);
    return false;
  }
  outpost->getMenu().hideHelp();
  const bool held = Global::world->sector.getCurrent()->isClaimedByPlayerFaction();
  if (held)
    guide_.clear();
  else
    guide_.toEntity(*outpost, "tutorialarrow.destroy_pirate_outpost.text");
  return held;
}

void OutpostGuide::explainDefence() {
  SettingsController& settings = *Global::settingController;
  if (settings.getData("general_show_defend_outpost")) {
    UITutorial::get().showInfo("defend_outpost2");
    settings.setOutpostDefendHelpViewed();
  }
  if (settings.getData("general_show_destroy_outpost")) settings.setOutpostDestroyViewed();
}

void OutpostGuide::clear() {
  if (const OutPost* const outpost = current()) outpost->getMenu().hideHelp();
}

}  // namespace quennary
