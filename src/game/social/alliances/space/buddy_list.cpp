#include "game/social/alliances/space/buddy_list.h"

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/connection/user_list.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/social/alliances/space/buddy_row.h"
#include "game/space/travel/warp_to_player.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/toolkit/ui_utils.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr size_t kRowsInView = 5;

void askForMembers() {
  if (const AlliancePtr& alliance = AllianceController::get().getCurrent())
    Global::requests->requestAllianceMembers(alliance->getName());
}

}  // namespace

UIAllianceBuddyList::UIAllianceBuddyList()
    : UIWindow({.name = "buddies",
                .art = "UI_ALLIANCE_BUDDYLIST",
                .atlas = "alliancemember_dynamic",
                .frame = Frame::standard}) {}

void UIAllianceBuddyList::show() {
  if (isOpen() || !AllianceController::get().getCurrent()) return;
  sendRequest(
      scope_,
      {.send = askForMembers, .answer = "onAllianceMemberInformation", .done = [this](const Value& reply) {
         showMembers(reply["member_list"]["members"]);
         if (!isOpen()) open();
       }});
}

void UIAllianceBuddyList::build() {
  const auto place = ui->clip("container");
  const Rect area = ui->part("container/room")->boundsIn(place.get());
  const auto list = place->add(make<List<AllianceMember>>(ListLines{.gap = 4}));
  list->setSize(area.width, area.height);
  list->setChoice(ListView::Choice::none);
  list->setBeyond(1);
  list->addRows("member",
                [this] { return make<BuddyRow>([this](const AllianceMember& member) { visit(member); }); });
  list->tellApart([](const AllianceMember& member) { return std::to_string(member.getId()); });
  list->setItems(members_);
  UIUtils::verticalScrollbar(*list);

  const auto addScrollButton = [&](const char* id, float way) {
    button(id, [&list = *list, step = way * area.height / 2] {
      list.scrollTo({0, std::clamp(list.position().y + step, 0.f, list.mostPosition().y)}, 0.3);
    });
  };
  addScrollButton("scrollup", -1);
  addScrollButton("scrolldown", 1);
  showCount();

  Global::engine->clock.every(whileOpen_, 5s, askForMembers);
  Global::userList->renamed.connect(whileOpen_, [](const User&) { askForMembers(); });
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
  std::ranges::stable_sort(rows, std::greater(), &AllianceMember::getLastTimeSeen);
  online_ = std::ranges::count_if(rows, &AllianceMember::isOnline);
  members_->set(std::move(rows));
  if (isOpen() && ui) showCount();
}

void UIAllianceBuddyList::showCount() {
  setText("memberlabel", fmt::format("{} [{}/{} {}]", Global::_ln("alliance.member.text"), online_,
                                     members_->size(), Global::_ln("online.text")));
  for (const char* arrow : {"scrollup", "scrolldown"})
    setVisible(arrow, members_->size() > kRowsInView && !Device::current().touch);
}

void UIAllianceBuddyList::visit(const AllianceMember& member) {
  Global::basePlayer->part<WarpToPlayerAutomation>().start(member.getData());
  hide();
}

}  // namespace quennary
