#include "game/social/groups/dialogs/mission_offer.h"

#include <fmt/format.h>

#include "game/core/debug.h"
#include "game/core/global.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/social/groups/dialogs/group_widgets.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/ships/player.h"

namespace quennary {

UIFightGroupMissionOffer::UIFightGroupMissionOffer()
    : GroupOfferWindow("group-mission", {.primaryFirst = true}) {}

void UIFightGroupMissionOffer::show(GroupPtr group, bool isHelpRequest) {
  if (!group) return Debug::callErrorLog("show mission offer with no group - skipping");
  if (isOpen() || !Global::getPlayer()) return;
  if (group->getMemberCount() >= Global::getGroupController()->getMaximumMemberCount()) return;
  isHelpRequest_ = isHelpRequest;
  openFor(std::move(group), "UI_FIGHTGROUP_OFFER_DETAILS", "UI_FIGHTGROUP_INSTANCE_OFFER_DETAILS");
}

void UIFightGroupMissionOffer::build() {
  GroupOfferWindow::build();
  constexpr std::pair<int, const char*> kNeeds[] = {{UnitClass::damage, "fightunits"},
                                                    {UnitClass::support, "supportunits"},
                                                    {UnitClass::tank, "tankunits"}};
  for (const auto& [unitClass, part] : kNeeds) {
    const int count = group_->membersOf(unitClass), minimum = group_->minimumOf(unitClass);
    setText(part, minimum > 0 ? fmt::format("{}/{}", count, minimum) : std::to_string(count));
    if (minimum > 0) ui->text(part)->setColor(count < minimum ? GroupColor::bad : GroupColor::good);
  }
  mainButton("confirmbtn", [this] { accept(); });
  built_ = true;
}

void UIFightGroupMissionOffer::accept() {
  FightGroupController& groups = *Global::getGroupController();
  const Player* const ship = Global::getPlayer();
  if (groups.hasGroup() || !ship) return hide();
  if (hitLockLeft() > 0s) return;
  const GroupPtr group = group_;
  const std::function<void()> accepted = accepted_;
  const int type = group->getObjectiveType(), ownClass = ship->getShipBlueprint().getClassType();
  hide();
  if (type == Group::ENEMY_PLAYERS_DESTRUCTION || type == Group::VS_MISSION)
    AmplitudeTracker::send(AmplitudeTracker::EVENT_FIGHTGROUP_JOINED);
  if (accepted) accepted();
  if (!isHelpRequest_) return groups.joinGroup(group->getName());
  const int wanted = group->getHelpRequest() ? group->getHelpRequest()->getType() : UnitClass::any;
  if (wanted == UnitClass::any || wanted == ownClass) groups.answerHelpRequest(group->getName());
}

void UIFightGroupMissionOffer::markAccept(std::function<void()> accepted) {
  if (!built_) return;
  accepted_ = std::move(accepted);
  const DisplayObjectPtr target = ui->part("confirmbtn");
  // The members stand on its left.
  arrow_.showArrow("tutorialarrow.joinmission.text", *ui, target, 150, 10, TutorialUIArrowGpu::RIGHT_DOWN);
}

void UIFightGroupMissionOffer::closed() {
  built_ = false;
  accepted_ = nullptr;
  arrow_.hide();
}

}  // namespace quennary
