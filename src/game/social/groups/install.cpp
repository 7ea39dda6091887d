#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/groups/creation/creation_popups.h"
#include "game/social/groups/creation/creation_windows.h"
#include "game/social/groups/creation/select_objective.h"
#include "game/social/groups/dialogs/invitation_dialogs.h"
#include "game/social/groups/dialogs/mission_offer.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/groups/group_console.h"
#include "game/social/groups/group_cues.h"
#include "game/social/groups/hud/jump_countdowns.h"
#include "game/social/groups/hud/member_wait.h"
#include "game/social/groups/hud/next_sector.h"
#include "game/social/groups/lists/active_group.h"
#include "game/social/groups/lists/group_list.h"
#include "game/social/groups/special_unit_controller.h"
#include "game/space/ships/player.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr Placement kOverlayPlace{ALIGN_TOP_CENTER, {0, 102}, SCALEGROUP_WINDOW, Point{}};

template <class Kind>
Kind& element() {
  return Global::gpuUI->get<Kind>();
}

template <bool raid>
void showOfferSample() {
  element<UIFightGroupOffer>().show({}, std::make_shared<Group>(sampleGroupRecord(raid)), [](int, bool) {});
}

/// The player leads it, and its time is up. The raid's is complete, so that it may start.
template <bool raid>
void showWaitSample() {
  Value record = sampleGroupRecord(raid);
  record.set("leader", Global::basePlayer->getServerUID());
  record.set("name", "(9)::Tolan");  // not one that another sample has made known
  if (raid) {
    record.set("min_players", record["membercount"]);
    record.set("min_supporters", 0);
  }
  element<UIFightGroupMissionMemberWait>().show(std::make_shared<Group>(record));
}

template <bool raid>
void showMissionSample() {
  element<UIFightGroupMissionOffer>().show(std::make_shared<Group>(sampleGroupRecord(raid)));
}

template <bool raid>
void showMembersSample() {
  const Value record = sampleGroupRecord(raid);
  Global::getGroupController()->addGroup(record);
  element<UIFightGroupActive>().show(record["name"].text(), true);
}

void showOwnGroupSample() {
  if (!Global::getGroupController()->hasGroup()) return showMembersSample<false>();
  element<UIFightGroupActive>().show();
}

void showListSample() {
  for (const bool raid : {false, true}) Global::getGroupController()->addGroup(sampleGroupRecord(raid));
  element<UIFightGroupList>().show();
}

template <bool raid>
void showCrewSample() {
  const Group group(sampleGroupRecord(raid));
  PopupManager::open<CreateInstanceFightGroupPopup>(group.getLocation(), group.getObjective());
}

void addWindowSamples(Features& features) {
  features.add(Sample{"groups.mission", showMissionSample<false>});
  features.add(Sample{"groups.raid-mission", showMissionSample<true>});
  features.add(Sample{"groups.raid-members", showMembersSample<true>});
  features.add(Sample{"groups.mine", showOwnGroupSample});
  features.add(Sample{"groups.list", [] { element<UIFightGroupList>().show(); }});
  features.add(Sample{"groups.full-list", showListSample});
  features.add(Sample{"groups.where", [] { PopupManager::open<FightgroupSelectLocationPopup>(); }});
  features.add(Sample{"groups.crew", showCrewSample<false>});
  features.add(Sample{"groups.raid-crew", showCrewSample<true>});
  features.add(Sample{"groups.objective", [] { element<UIFightGroupSelectObjective>().show(); }});
  features.add(Sample{"groups.location", [] { element<UIFightGroupSelectLocation>().show(); }});
  features.add(Sample{"groups.create",
                      [] { element<UIFightGroupCreate>().show("", std::string(Objective::deathmatch)); }});
}

void addGroupSamples(Features& features) {
  features.add(Sample{"groups.offer", showOfferSample<false>});
  features.add(Sample{"groups.raid-offer", showOfferSample<true>});
  features.add(Sample{"groups.request", [] {
                        element<UIFightGroupRequest>().show(PlayerShipObject(sampleGroupRecord()["member_1"]),
                                                            [](int, bool) {});
                      }});
  features.add(Sample{"groups.wait", showWaitSample<false>});
  features.add(Sample{"groups.raid-wait", showWaitSample<true>});
  features.add(Sample{"groups.jump", [] { element<UIFightGroupMissionJumpCountdown>().show(9000); }});
  features.add(Sample{"groups.return", [] { element<UIFightGroupMissionReturnJumpCountdown>().show(9000); }});
  features.add(Sample{"groups.next-sector",
                      [] { Global::dispatcher->dispatch(GroupCue::NEW_OBJECTIVE, {.mining = true}); }});
}

}  // namespace

void installGroups(Features& features) {
  features.add(playerPart<FightGroupController>());
  features.add(ownShipPart<SpecialUnitController>());
  features.add(hudElement<UIFightGroupMissionMemberWait>(kOverlayPlace));
  features.add(hudElement<UIFightGroupMissionJumpCountdown>(kOverlayPlace));
  features.add(hudElement<UIFightGroupMissionReturnJumpCountdown>(kOverlayPlace));
  features.add(hudElement<UIFightGroupMissionMemberWaitForLeader>(kOverlayPlace));
  features.add(dialog<UIFightGroupRequest>());
  features.add(dialog<UIFightGroupOffer>());
  features.add(PopupRow{PopupsEnum::FIGHTGROUP_SELECT_LOCATION_POPUP, [](const Value& sector) {
                          PopupManager::open<FightgroupSelectLocationPopup>(sector.text());
                        }});
  addWindowSamples(features);
  addGroupConsole(features);
  addGroupSamples(features);
}

}  // namespace quennary
