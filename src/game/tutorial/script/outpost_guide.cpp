#include "game/tutorial/script/outpost_guide.h"

#include "game/core/global.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/settings/settings_controller.h"
#include "game/space/outposts/outpost.h"
#include "game/space/outposts/outpost_menu.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/script/entity_guide.h"
#include "game/tutorial/tutorial.h"

namespace quennary {

OutPost* OutpostGuide::current() {
  if (!EntityGuide::flyingShip()) return nullptr;
  const std::vector<OutPost*> outposts = Global::world->entities.getEntitylistByClass<OutPost>();
  return outposts.empty() ? nullptr : outposts.front();
}

void OutpostGuide::explainDefenceOnce() {
  SettingsController& settings = *Global::settingController;
  if (settings.getData("general_show_defend_outpost")) {
    UITutorial::get().showInfo("defend_outpost2");
    settings.setOutpostDefendHelpViewed();
  }
  if (settings.getData("general_show_destroy_outpost")) settings.setOutpostDestroyViewed();
}

OutpostGuide::Stage OutpostGuide::lead() {
  OutPost* const outpost = current();
  if (!outpost || outpost->getModel().getType() == OutpostModel::TRANSFER) {
    clear();
    return Stage::none;
  }
  const OutpostModel& model = outpost->getModel();
  if (model.getShield() <= 0 && !model.isUnderConstruction()) {
    guide_.toEntity(*outpost, "tutorialarrow.build_outpost.text");
    if (std::exchange(helpedId_, outpost->getId()) != outpost->getId())
      Global::getMetrics()->trackTutorial("tutorial_destroy_pirateoutpost", false, "_BuildHelp");
    outpost->getMenu().showHelp();
    return Stage::building;
  }
  if (model.getOwnerFaction() != OutpostModel::kPirates) {
    clear();
    return Stage::taken;
  }
  removeHelp();
  guide_.toEntity(*outpost, "tutorialarrow.destroy_pirate_outpost.text");
  return Stage::destroying;
}

void OutpostGuide::clear() {
  guide_.clear();
  removeHelp();
}

void OutpostGuide::removeHelp() {
  const int id = std::exchange(helpedId_, -1);
  if (id == -1 || !Global::world) return;
  if (const auto* outpost = dynamic_cast<OutPost*>(Global::world->entities.getEntity(id)))
    outpost->getMenu().hideHelp();
}

}  // namespace quennary
