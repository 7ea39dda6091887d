#include "game/social/groups/hud/member_wait.h"

#include <algorithm>

#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/groups/group_cues.h"
#include "game/space/world/sector_controller.h"

namespace quennary {
namespace {

constexpr Duration kLaunchAgainAfter = 3s;

std::string headcount(const Group& group) {
  return fmt::format("{}/{}", group.getMemberCount(), group.getMaxMemberCount());
}

}  // namespace

UIFightGroupMissionMemberWait::UIFightGroupMissionMemberWait() : GroupOverlay("group-wait") {
  Dispatcher& dispatcher = *Global::dispatcher;
  dispatcher.addEventListener(scope_, FightGroupEvent::PLAYER_JOIN_GROUP, [this] { showOwnGroup(); });
  dispatcher.addEventListener(scope_, ReadyEvent::CLIENT_READY, [this] { showOwnGroup(); });
  dispatcher.addEventListener(scope_, FightGroupEvent::PLAYER_LEAVE_GROUP, [this] { hide(); });
  dispatcher.addEventListener(scope_, GroupCue::TAKES_OFF, [this](const GroupCue& cue) {
    if (group_ && group_->getName() == cue.text) hide();
  });
}

void UIFightGroupMissionMemberWait::showOwnGroup() {
  const GroupPtr& group = Global::getGroupController()->getCurrentGroup();
  const bool atHome = Global::getSector()->getCurrent()->isHome();
  if (group && !group->hasStarted() && atHome && !isShown()) show(group, group->isvs());
}

void UIFightGroupMissionMemberWait::show(GroupPtr group, bool versus) {
  if (!group || versus) return;
  group_ = std::move(group);
  showArt(group_->isPvEInstance() ? "UI_FIGHTGROUP_INSTANCE_GROUP_WAITING" : "UI_FIGHTGROUP_GROUP_WAITING");
  button("btn1", [this] { group_->launch(); });
  if (!group_->isPvEInstance()) {
    button("btn2", [this] { group_->delayLaunch(); });
    button("btn3", [this] {
      group_->launch();
      Global::getGroupController()->requestHelpAfterArrived(true);
    });
  }
  Global::engine->clock.every(whileShown_, 100ms, [this] { update(); });
  update();
}

void UIFightGroupMissionMemberWait::update() {
  if (GroupPtr newest = Global::getGroupController()->getGroup(group_->getName())) group_ = std::move(newest);
  if (group_->getMemberCount() > group_->getMaxMemberCount() || group_->hasStarted()) return hide();
  showMembers();
  const double left = group_->getTimeToTakeoff();
  setText("takeoff", Utils::timeToCountDown(left));
  const bool automatic =
      (group_->isBeginner() || Global::basePlayer->isInTutorial()) && !group_->isPvEInstance();
  if (left <= 0 && !automatic) return showChoice();
  showTitles("fightgroup_wait_for_member");
  showButtons(false, false);
  if (left > 0 || Global::engine->clock.now() < nextLaunch_) return;
  nextLaunch_ = Global::engine->clock.now() + kLaunchAgainAfter;
  group_->launch();
}

void UIFightGroupMissionMemberWait::showMembers() {
  const GroupPtr opponent = group_->isPVPMatch() ? group_->getVSGroup() : nullptr;
  setVisible("countdown", !opponent);
  for (const char* side : {"countdown_1", "countdown_2"}) setVisible(side, opponent != nullptr);
  if (!opponent) return setText("countdown", headcount(*group_));
  const bool first = Global::basePlayer->getFactionId() == 1;
  setText("countdown_1", headcount(first ? *group_ : *opponent));
  setText("countdown_2", headcount(first ? *opponent : *group_));
}

void UIFightGroupMissionMemberWait::showChoice() {
  const bool leads = group_->isAdmin(Global::basePlayer->getServerUID()), raid = group_->isPvEInstance();
  if (raid && group_->isComplete())
    showTitles("raidgroup_full", leads);
  else
    showTitles(leads && !raid ? "fightgroup.time_is_up_choose_option" : "fightgroup_wait_for_member");
  showButtons(leads && (!raid || group_->isComplete()), leads);
}

void UIFightGroupMissionMemberWait::showTitles(std::string_view stem, bool secondLine) {
  setText("title", Global::_ln(fmt::format("{}.title", stem)));
  setText("title2", secondLine ? Global::_ln(fmt::format("{}.text", stem)) : "");
}

void UIFightGroupMissionMemberWait::showButtons(bool launch, bool others) {
  const auto showButton = [this](const std::string& part, bool shown) {
    setVisible(part, shown);
    setVisible(part + "_label", shown);
  };
  touchable = launch;
  showButton("btn1", launch);
  if (group_->isPvEInstance()) return;
  showButton("btn2", others);
  showButton("btn3", others && !group_->isPVPMatch());
}

}  // namespace quennary
