#include "game/social/groups/creation/location_tile.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/groups/dialogs/group_widgets.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/groups/hud/sector_preview.h"
#include "game/space/map/world_map.h"
#include "game/space/world/sector_controller.h"

namespace quennary {
namespace {

constexpr Point kTileScene{336, 296};
constexpr float kDimScene = 0.35f;

void pickOnMap(const FightgroupSelectLocationIconSector::Chosen& chosen) {
  WorldMap& map = *Global::map;
  map.setFilter(MapFilter::no_basics);
  map.showSelectMap(
      [chosen](const Sector& sector) { chosen(sector.getName(), std::string(objectiveFor(sector))); });
}

}  // namespace

FightgroupSelectLocationIconSector::FightgroupSelectLocationIconSector(Kind kind, const std::string& sector,
                                                                       std::function<bool()> leave,
                                                                       Chosen chosen)
    : UIElementGpu(kind == Kind::raid ? "UI_FIGHTGROUP_LOCATION_RAID" : "UI_FIGHTGROUP_LOCATION_SECTOR") {
  if (kind == Kind::sector) {
    const SectorPtr known = Global::getSector()->getSector(sector);
    setVisible("nofaction", !known);
    showGroupScene(*ui->get<Container>("picture"), "sector", kTileScene)->alpha = known ? kDimScene : 1;
    if (known)
      ui->get<Container>("sector")->add(make<GroupSectorPreview>(*known, GroupSectorPreview::Options{}));
    button("mapselectbtn", [leave, chosen] {
      if (leave()) pickOnMap(chosen);
    });
    return;
  }
  const bool locked = Global::basePlayer->getXPLevel() < kRaidLevel;
  showGroupScene(*ui->get<Container>("picture"), "raid", kTileScene)->alpha = locked ? kDimScene : 1;
  ui->get<StateClip>("alienraidicon")->goTo(locked ? 1 : 0);
  setText("lock/unlock_level_label", std::to_string(kRaidLevel));
  setVisible("lock", locked);
  setVisible("lockedhivespawnselectbtn", locked);
  for (const char* part : {"hivespawnselectbtn", "mapselectbtnlabel2"}) setVisible(part, !locked);
  button("hivespawnselectbtn", [leave, chosen] {
    if (leave()) chosen(std::string(kRaidLocation), std::string(Objective::raid));
  });
}

void FightgroupSelectLocationIconSector::addBoth(ClipSprite& art, const std::string& sector,
                                                 const std::function<bool()>& leave, const Chosen& chosen) {
  art.text("step")->setText("1/2");
  for (const auto& [holder, kind] : {std::pair{"sectortile", Kind::sector}, {"raidtile", Kind::raid}})
    art.get<Container>(holder)->add(make<FightgroupSelectLocationIconSector>(kind, sector, leave, chosen));
}

}  // namespace quennary
