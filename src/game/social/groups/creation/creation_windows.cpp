#include "game/social/groups/creation/creation_windows.h"

#include "game/core/global.h"
#include "game/social/groups/creation/group_form.h"
#include "game/social/groups/creation/location_tile.h"
#include "game/social/groups/creation/select_objective.h"
#include "game/social/groups/dialogs/group_widgets.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/ships/player.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr int kSmallestCrew = 2, kUsualCrew = 3, kSmallestMatch = 3, kLargestMatch = 10;

int recommendedFor(const Sector& sector) {
  const int level = sector.shownLevel();
  return level == 2 ? 4 : level == 3 ? 5 : kUsualCrew;
}

}  // namespace

UIFightGroupSelectLocation::UIFightGroupSelectLocation()
    : UIWindow({.name = "group-location",
                .art = "UI_FIGHTGROUP_SELECT_LOCATION",
                .atlas = kGroupAtlas,
                .frame = Frame::standard}) {}

void UIFightGroupSelectLocation::show(std::string objective, bool fresh) {
  if (fresh) sector.clear();
  objective_ = std::move(objective);
  if (Global::getPlayer()) open();
}

void UIFightGroupSelectLocation::build() {
  closeOnJoining(whileOpen_, *this);
  // This window lasts as long as the game, so it is still there when the map has closed.
  FightgroupSelectLocationIconSector::addBoth(
      *ui, sector, [this] { return hideIfOpen(*this); },
      [this](const std::string& picked, const std::string& objective) {
        sector = picked;
        if (!objective.empty()) objective_ = objective;
        Global::gpuUI->get<UIFightGroupCreate>().show(sector, objective_);
      });
}

UIFightGroupCreate::UIFightGroupCreate() : UIWindow({.name = "group-create", .atlas = kGroupAtlas}) {}

void UIFightGroupCreate::show(std::string sector, std::string objective) {
  sector_ = std::move(sector);
  objective_ = std::move(objective);
  options.frame = objective_ == Objective::raid ? Frame::hivespawn : Frame::standard;
  open();
}

void UIFightGroupCreate::build() {
  const Player* const ship = Global::getPlayer();
  if (!ship) return hide();
  closeOnJoining(whileOpen_, *this);
  crew_.ownClass = ship->getShipBlueprint().getClassType();
  proposeCrew();
  GroupForm* const form = add(make<GroupForm>(sector_, objective_, crew_)).get();
  ui = form->getUI();
  form->addOption();
  if (form->isRaid()) showRaidTickets(whileOpen_, ui);
  mainButton("confirmbtn", [this, form] {
    Global::gpuUI->get<UIFightGroupSelectLocation>().sector.clear();
    form->send();
    hide();
  });
  button("back_btn", [this] { goBack(); });
}

void UIFightGroupCreate::proposeCrew() {
  const bool match = objective_ == Objective::deathmatch;
  const SectorPtr sector = Global::getSector()->getSector(sector_);
  crew_.smallest = match ? kSmallestMatch : kSmallestCrew;
  crew_.largest = match ? kLargestMatch : Global::getGroupController()->getMaximumMemberCount();
  crew_.recommended = sector && !match ? recommendedFor(*sector) : kUsualCrew;
  // A raid's size follows from its difficulty.
  if (objective_ != Objective::raid) crew_.resize(crew_.recommended);
}

void UIFightGroupCreate::goBack() {
  hide();
  if (objective_ == Objective::deathmatch)
    Global::gpuUI->get<UIFightGroupSelectObjective>().show();
  else
    Global::gpuUI->get<UIFightGroupSelectLocation>().show(objective_);
}

}  // namespace quennary
