#include "game/social/groups/hud/sector_preview.h"

#include <fmt/format.h>

#include <algorithm>
#include <numbers>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/textures/texture_library.h"
#include "game/core/global.h"
#include "game/social/groups/group.h"
#include "game/space/map/map_rules.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/world/sector.h"

namespace quennary {
namespace {

constexpr float kSwirlTurn = std::numbers::pi_v<float> / 6;

std::string_view buildingIn(const Sector& sector) {
  if (sector.isHome()) return "home";
  if (!sector.hasOutpost()) return "";
  if (sector.getRoyalFaction() > 0) return "fortress";
  switch (sector.getOutpostType()) {
    case OutpostModel::TRANSFER:
      return sector.getNPCStrategy().empty() ? "mining" : "smalloutpost";
    case OutpostModel::PIRATE:
      return "pirate";
    case OutpostModel::FACTION:
    case OutpostModel::FACTION_FIXED:
      return "tower";
    default:
      return "";
  }
}

bool showsStorm(const Sector& sector, GroupSectorPreview::Options options) {
  return sector.hasStorm && (!options.primaryFirst || sector.getPrimaryMaterial().empty());
}

}  // namespace

GroupSectorPreview::GroupSectorPreview(const Sector& sector, Options options)
    : UIElementGpu("UI_FIGHTGROUPSECTOR") {
  touchable = false;
  centerUI();
  setText("view_full/sectorname", sector.getDisplayName());
  setText("view_full/sectorlevel", std::to_string(sector.shownLevel()));
  const bool held = sector.isHome() || (sector.hasOutpost() && sector.getOutpost()->getOwnerFaction() != 0);
  const int holder = held ? shownFaction(sector) : 0;
  for (const int faction : {0, 1, 2}) setVisible(fmt::format("faction_bg_{}", faction), faction == holder);
  showIcon("view_full/dominationicon", fmt::format("ui_galaxymap-icon-{}", buildingIn(sector)));
  showMaterials(sector, options);
  if (showsStorm(sector, options)) showStorm();
}

DisplayObjectPtr GroupSectorPreview::showIcon(std::string_view holder, const std::string& picture) {
  if (!Global::models->has(picture)) return nullptr;
  const DisplayObjectPtr icon = ui->get<Container>(holder)->add(Global::models->getDisplay(picture));
  icon->centrePivot();
  return icon;
}

void GroupSectorPreview::showMaterials(const Sector& sector, Options options) {
  const DisplayObjectPtr first = showIcon("view_full/materialicon", materialIconOf(sector, options));
  if (!options.bothMaterials || !sector.hasStorm || sector.getPrimaryMaterial().empty()) return;
  options.primaryFirst = true;
  const DisplayObjectPtr second = showIcon("view_full/materialicon", materialIconOf(sector, options));
  if (!first || !second) return;
  first->x -= first->width() / 4;
  second->x += second->width() / 4;
}

std::string GroupSectorPreview::materialIconOf(const Sector& sector, Options options) {
  const SectorYield yield = yieldOf(sector, showsStorm(sector, options));
  if (yield.material.empty() || (!options.credits && yield.material == SectorYield::kCredits)) return "";
  return fmt::format("material_size_{}_{}", yield.material, options.smallMaterials ? 1 : yield.amount);
}

void GroupSectorPreview::showStorm() {
  Global::textures->createAtlas(scope_, "twirl_rotate", [this](const FramesPtr& frames) {
    const auto swirl = add(make<FrameClip>(*frames, 30));
    swirl->centrePivot();
    swirl->setScale(2);
    swirl->rotation = kSwirlTurn;
    swirl->alpha = 0.5f;  // the name stays readable below it
    Global::engine->motion.add(swirl);
  });
}

void showRaidMarks(const ClipSprite& art, const Group& raid) {
  art.get<StateClip>("shipclass")->goTo(size_t(std::clamp(raid.getLeaderShipSize(), 1, 3) - 1));
  art.get<StateClip>("difficulty_icon")->goTo(size_t(std::clamp(raid.getInstanceDifficulty(), 0, 2)));
}

GroupRaidPreview::GroupRaidPreview(const Group& group) : UIElementGpu("UI_FIGHTGROUP_RAID_PREVIEW") {
  touchable = false;
  centerUI();
  setText("members", fmt::format("{}/{}", group.getMemberCount(), group.getMaxMemberCount()));
  showRaidMarks(*ui, group);
  setVisible("tank", group.lacks(UnitClass::tank));
  setVisible("support", group.lacks(UnitClass::support));
  setVisible("fighter", group.lacks(UnitClass::damage));
}

}  // namespace quennary
