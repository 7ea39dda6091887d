#include "game/social/alliances/space/buddy_list.h"

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/social/alliances/space/buddy_row.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/travel/warp_to_player.h"
#include "game/windows/toolkit/ui_utils.h"

namespace quennary {

UIAllianceBuddyList::UIAllianceBuddyList()
    : UIWindow({.name = "buddies",
                .art = "UI_ALLIANCE_BUDDYLIST",
                .atlas = "alliancemember_dynamic",
                .frame = Frame::standard}) {}

void UIAllianceBuddyList::show() {
  if (isOpen() || !AllianceController::get().getCurrent()) return;
  members_->set({});
  open();
}

void UIAllianceBuddyList::build() {
  const auto place = ui->clip("container");
  const Rect area = ui->part("container/room")->boundsIn(place.get());
  const auto list = place->add(make<List<AllianceMember>>(ListLines{.gap = 4}));
  list->setSize(area.width, area.height);
  list->setChoice(ListView::Choice::none);
  list->addRows("member",
                [this] { return make<BuddyRow>([this](const AllianceMember& member) { visit(member); }); });
  list->tellApart([](const AllianceMember& member) { return std::to_string(member.getId()); });
  list->setItems(members_);
  UIUtils::verticalScrollbar(*list);

  const auto ask = [] {
    if (const AlliancePtr& alliance = AllianceController::get().getCurrent())
      Global::requests->requestAllianceMembers(alliance->getName());
  };
  ask();
  Global::engine->clock.every(whileOpen_, 5s, ask);
  // Whether the player may fly depends on the last hit, and whether it may call on the server's answer.
  Global::engine->clock.every(whileOpen_, 500ms, [this] { members_->updatedAll(); });
  Global::server->addExtensionListener(whileOpen_, "onAllianceMemberInformation", [this](const Value& news) {
    if (news.has("member_list")) showMembers(news["member_list"]["members"]);
  });
  for (const auto notice : {AllianceEvent::LEAVED, AllianceEvent::KICKED, AllianceEvent::DISSOLVE})
    Global::dispatcher->addEventListener(whileOpen_, notice, [this] { hide(); });
}

void UIAllianceBuddyList::showMembers(const Value& members) {
  std::vector<AllianceMember> rows;
  members.each(
      [&](const Value& member) { rows.emplace_back(member, Global::basePlayer->getAllianceName()); });
  std::ranges::stable_sort(rows, std::greater(), [](const AllianceMember& member) {
    return std::pair(member.isOnline(), member.getLastTimeSeen());
  });
  if (isOpen() && ui)
    setText("memberlabel", fmt::format("{} [{}/{} {}]", Global::_ln("alliance.member.text"),
                                       std::ranges::count_if(rows, &AllianceMember::isOnline), rows.size(),
                                       Global::_ln("online.text")));
  members_->set(std::move(rows));
}

void UIAllianceBuddyList::visit(const AllianceMember& member) {
  if (Global::getGroupController()->hasGroup()) Global::getGroupController()->leaveCurrent();
  Global::basePlayer->part<WarpToPlayerAutomation>().start(member.getData());
  hide();
}

}  // namespace quennary
