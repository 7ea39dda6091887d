#include "game/tutorial/script/outpost_guide.h"

#include <algorithm>

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/settings/settings_controller.h"
#include "game/space/outposts/outpost.h"
#include "game/space/outposts/outpost_menu.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/outposts/waves/pirate_waves.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/script/entity_guide.h"
#include "game/tutorial/script/newest.h"
#include "game/tutorial/tutorial.h"
#include "game/windows/banners/announcements.h"
#include "rules/outposts.h"

namespace quennary {
namespace {

bool holdsOwnSite(const Sector& sector) {
  return sector.hasOutpost() && sector.getOutpost()->isUnderConstruction() &&
         sector.getOutpost()->getBuilderName() == Global::basePlayer->getName();
}

}  // namespace

OutPost* OutpostGuide::current() { return newest<OutPost>(); }

bool OutpostGuide::isInPirateSector() {
  return Global::world->sector.getCurrent()->getNPCStrategy() == "pirate#";
}

bool OutpostGuide::isWon() {
  const OutPost* const outpost = current();
  return outpost && Global::world->sector.getCurrent()->isClaimedByPlayerFaction() &&
         outpost->getModel().getShield() > 0 && !outpost->getModel().isUnderConstruction();
}

void OutpostGuide::leadToPirates(EntityGuide& guide) {
  if (!EntityGuide::flyingShip()) return guide.clear();
  std::vector<SectorPtr> sectors = Global::world->sector.getPirateSectors(1, true);
  std::erase(sectors, Global::world->sector.getCurrent());
  std::ranges::stable_partition(sectors, &Sector::isClaimedByNPC);
  // A pilot who was shot down while defending goes back, instead of beginning anew elsewhere.
  std::ranges::stable_partition(sectors, [](const SectorPtr& one) { return holdsOwnSite(*one); });
  guide.toGate("");
}

void OutpostGuide::conquer() {
  if (!current()) return;
  OutPost& outpost = *current();
  const bool held = Global::world->sector.getCurrent()->isClaimedByPlayerFaction();
  if (!held) sawPirates_ = true;
  if (outpost.getModel().getShield() <= 0 && !outpost.getModel().isUnderConstruction()) {
    if (!std::exchange(sawRuins_, true))
      Global::getMetrics()->trackTutorial("tutorial_destroy_pirateoutpost", false, "_BuildHelp");
    // The banner tells of the ruins first; then it is either the button's arrow or, from afar, the hint.
    if (!Announcements::get().hasBanner()) outpost.getMenu().showHelp();
    const bool far = EntityGuide::distanceTo(outpost) > outpost_rules::kReach;
    return guide_.toEntity(outpost, far ? "tutorialarrow.build_outpost.text" : "");
  }
  outpost.getMenu().hideHelp();
  if (!held) return guide_.toEntity(outpost, "tutorialarrow.destroy_pirate_outpost.text");
  SettingsController& settings = *Global::settingController;
  if (settings.getData("general_show_defend_outpost")) {
    UITutorial::get().showInfo("defend_outpost2");
    settings.setOutpostDefendHelpViewed();
  }
  if (settings.getData("general_show_destroy_outpost")) settings.setOutpostDestroyViewed();
  guide_.clear();
}

Entity* OutpostGuide::nearestAttacker() {
  // Patrols come back without end, so only the waves count.
  std::vector<Entity*> pirates = Global::world->entities.getEntitylistByKind(EntityKind::npc);
  std::erase_if(pirates, [](const Entity* one) { return !one->getValue("in_wave").flag(); });
  return EntityGuide::nearest(pirates);
}

void OutpostGuide::clear() {
  if (const OutPost* const outpost = current()) outpost->getMenu().hideHelp();
}

}  // namespace quennary
