#include "game/social/groups/hud/sector_preview.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/textures/texture_library.h"
#include "game/core/global.h"
#include "game/space/map/map_rules.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/world/sector.h"

namespace quennary {
namespace {

constexpr int kLargestMaterial = 3;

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

}  // namespace

GroupSectorPreview::GroupSectorPreview(const Sector& sector, Options options)
    : UIElementGpu("UI_FIGHTGROUPSECTOR") {
  touchable = false;
  centerUI();
  const int type = sector.getOutpostType();
  const bool hasLevel = sector.hasOutpost() && type != OutpostModel::TRANSFER && type != OutpostModel::PIRATE;
  setText("view_full/sectorname", sector.getDisplayName());
  setText("view_full/sectorlevel",
          std::to_string(hasLevel ? sector.getOutpost()->getLevel() : sector.getDangerLevel()));
  const bool held = sector.isHome() || (sector.hasOutpost() && sector.getOutpost()->getOwnerFaction() != 0);
  const int holder = held ? shownFaction(sector) : 0;
  for (const int faction : {0, 1, 2}) setVisible(fmt::format("faction_bg_{}", faction), faction == holder);
  showIcon("view_full/dominationicon", fmt::format("ui_galaxymap-icon-{}", buildingIn(sector)));
  showMaterial(sector, options);
  if (sector.hasStorm) showStorm();
}

void GroupSectorPreview::showIcon(std::string_view holder, const std::string& picture) {
  if (Global::models->has(picture))
    ui->get<Container>(holder)->add(Global::models->getDisplay(picture))->centrePivot();
}

void GroupSectorPreview::showMaterial(const Sector& sector, Options options) {
  std::string material = sector.hasStorm ? sector.stormMaterial() : sector.getPrimaryMaterial();
  int size = sector.getAsteroidDisplayCount();
  if (material.empty()) {
    const bool peaceful = sector.isHome() || sector.getOutpostType() == OutpostModel::TRANSFER;
    if (!options.credits || peaceful || sector.isPVPAllowed()) return;
    material = "ziduvivari";
    size = sector.getDangerLevel();
  }
  for (char& letter : material) letter = char(std::tolower(uint8_t(letter)));
  showIcon("view_full/materialicon",
           fmt::format("material_size_{}_{}", material,
                       options.smallMaterials ? 1 : std::min(size, kLargestMaterial)));
}

void GroupSectorPreview::showStorm() {
  Global::textures->createAtlas(scope_, "twirl_rotate", [this](const FramesPtr& frames) {
    const auto swirl = add(make<FrameClip>(*frames, 30));
    swirl->centrePivot();
    swirl->setScale(2);
    swirl->alpha = 0.5f;  // the name stays readable below it
    Global::engine->motion.add(swirl);
  });
}

}  // namespace quennary
