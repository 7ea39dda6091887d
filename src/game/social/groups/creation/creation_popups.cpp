#include "game/social/groups/creation/creation_popups.h"

#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/social/groups/creation/group_form.h"
#include "game/social/groups/creation/location_tile.h"
#include "game/social/groups/dialogs/group_widgets.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {

FightgroupSelectLocationPopup::FightgroupSelectLocationPopup(std::string sector)
    : selectedSector_(std::move(sector)) {
  options.name = "group-where";
  options.atlas = kGroupAtlas;
}

void FightgroupSelectLocationPopup::initPopup() {
  ui = content->add(Global::models->getClip("UI_FIGHTGROUP_SELECT_LOCATION"));
  FightgroupSelectLocationIconSector::addBoth(
      *ui, selectedSector_, [this] { return hideIfOpen(*this); },
      [](const std::string& sector, const std::string& objective) {
        PopupManager::open<CreateInstanceFightGroupPopup>(sector, objective);
      });
}

CreateInstanceFightGroupPopup::CreateInstanceFightGroupPopup(std::string sector, std::string objective)
    : sector_(std::move(sector)), objective_(std::move(objective)) {
  options.name = "group-crew";
  options.atlas = kGroupAtlas;
  if (objective_ == Objective::raid) options.frame = Frame::hivespawn;
}

void CreateInstanceFightGroupPopup::initPopup() {
  GroupForm* const form = content->add(make<GroupForm>(sector_, objective_, crew_)).get();
  ui = form->getUI();
  if (form->isRaid()) showRaidTickets(whileOpen_, ui, true);
  mainButton("confirmbtn", [this, form] {
    form->send();
    hide();
  });
  button("back_btn", [this] {
    const std::string sector = sector_;
    hide();
    PopupManager::open<FightgroupSelectLocationPopup>(sector);
  });
}

}  // namespace quennary
