#include "game/social/alliances/station/overview_screen.h"

#include "controls/tab_bar.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/social/alliances/station/details_view.h"
#include "game/social/alliances/station/form_view.h"
#include "game/social/alliances/station/messages_view.h"
#include "game/station/frame/screen_ids.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/widgets/button_badge.h"

namespace quennary {

AllianceOverviewUI::AllianceOverviewUI() : allianceID(player.getAllianceName()) {
  AllianceController& alliances = AllianceController::get();
  std::vector<std::string> stems = {"overview", "messages", "edit"};
  if (alliances.isAdmin()) stems.push_back("requests");
  tabs_ = addTabs(stems, "_button.name");
  tabs_->onChanged(scope_, [this] { selectTab(); });
  const auto addBadge = [&](size_t tab, ButtonBadge::Kind kind) {
    const float right = kAllianceWidth * (float(tab + 1) / float(stems.size()) - 0.5f);
    const auto badge = add(make<ButtonBadge>("", kind), {.top = kTop + 8, .across = right - 24});
    badge->name = (stems[tab] + "_badge").c_str();
    badge->touchable = false;
    return badge;
  };

  details_ = addView(make<AllianceDetailsSubUI>(true));
  details_->increasePermissions.connect(scope_,
                                        [this](const MemberItem& item) { onIncreaseUserPermissions(item); });
  details_->decreasePermissions.connect(scope_,
                                        [this](const MemberItem& item) { onDecreaseUserPermissions(item); });
  messages_ = addView(make<AllianceMessagesSubUI>());
  messages_->sendMessage.connect(
      scope_, [this](const std::string& text) { stationController.allianceSendMessage(text, allianceID); });
  greenBadge_ = addBadge(1, ButtonBadge::GREEN_BADGE);
  leave_ = addView(make<AllianceLeaveSubUI>([this] { onAllianceLeave(); }));
  if (alliances.isAdmin()) {
    addAdminViews();
    orangeBadge_ = addBadge(3, ButtonBadge::ORANGE_BADGE);
  }

  listen();
  refresh();
  alliances.requestAlliance(scope_, allianceID, [this](const AlliancePtr&) { refresh(); });
  stationController.allianceRequestMessages(allianceID);
}

void AllianceOverviewUI::addAdminViews() {
  options_ = addView(make<AllianceCreateSubUI>(true));
  options_->submitted.connect(scope_, [this] { onAllianceSave(); });
  options_->leaveTriggered.connect(scope_, [this] { showView(*leave_); });
  requests_ = addView(make<AllianceRequestsSubUI>(
      [this](const MemberItem& item) {
        stationController.allianceInvitationAccept(allianceID, item.member.getId());
      },
      [this](const MemberItem& item) {
        stationController.allianceInvitationDecline(allianceID, item.member.getId());
      }));
}

void AllianceOverviewUI::listen() {
  using Event = AllianceEvent;
  Dispatcher& dispatcher = *Global::dispatcher;
  for (const auto notice : {Event::LEAVED, Event::KICKED, Event::DISSOLVE})
    dispatcher.addEventListener(scope_, notice, [this] { handOver(ScreenId::ALLIANCE_LIST); });
  for (const auto notice :
       {Event::NEW_REQUEST, Event::REQUEST_REMOVED, Event::MEMBER_ADDED, Event::MEMBER_KICKED,
        Event::MEMBER_REMOVED, Event::MADE_MEMBER, Event::MADE_LEADER, Event::MADE_FOUNDER})
    dispatcher.addEventListener(scope_, notice, [this] { refresh(); });
  AllianceController::get().settingsChanged.connect(scope_, [this] {
    refresh();
    if (options_ && std::exchange(saving_, false)) options_->showSaved();
  });
  AllianceController::get().refused.connect(scope_, [this] { saving_ = false; });
  dispatcher.addEventListener(scope_, Event::NEW_MESSAGE,
                              [this] { stationController.allianceRequestMessages(allianceID); });
  dispatcher.addEventListener(scope_, Event::MESSAGE_LIST, [this] {
    const AlliancePtr& alliance = AllianceController::get().getCurrent();
    if (alliance && alliance->getMessages()) messages_->commitData(*alliance->getMessages());
    updateBadges();
  });
}

void AllianceOverviewUI::selectTab() {
  const AllianceSubUI* const views[] = {details_.get(), messages_.get(), options_.get(), requests_.get()};
  const AllianceSubUI* const view = views[tabs_->selected()];
  showView(view ? *view : *leave_);
  updateBadges();
}

void AllianceOverviewUI::refresh() {
  const AllianceController& alliances = AllianceController::get();
  const AlliancePtr alliance = alliances.getCurrent();
  if (!alliance) return;
  details_->commitData(*alliance);
  leave_->commitData(*alliance, alliances.getStatus() == AllianceMember::FOUNDER);
  if (options_) options_->commitData(*alliance);
  if (requests_) requests_->commitData(*alliance);
  updateBadges();
}

void AllianceOverviewUI::updateBadges() {
  const AlliancePtr& alliance = AllianceController::get().getCurrent();
  if (!alliance) return;
  if (messages_->visible) alliance->markMessagesChecked();
  badgesFading_.reset();
  const auto show = [this](const std::shared_ptr<ButtonBadge>& badge, int count, double delay) {
    if (count > 0) badge->setValue(std::to_string(count));
    Global::engine->motion.tween(badgesFading_, badge, 0.4)
        .to("alpha", count > 0 ? 1 : 0)
        .delay(count > 0 ? delay : 0);
  };
  show(greenBadge_, messages_->visible ? 0 : alliance->numNewMessages(), 0.4);
  if (orangeBadge_) show(orangeBadge_, alliance->getNumRequests(), 0.6);
}

void AllianceOverviewUI::onIncreaseUserPermissions(const MemberItem& item) {
  if (item.canBeFounder)
    stationController.allianceMemberMakeFounder(item.member.getId(), item.member.getName(), allianceID);
  else if (item.canBeLeader)
    stationController.allianceMemberMakeLeader(item.member.getId(), item.member.getName(), allianceID);
}

void AllianceOverviewUI::onDecreaseUserPermissions(const MemberItem& item) {
  // By the button's label, not by the status: a second tap on "make member" must not remove the member.
  if (item.canBeFounder)
    stationController.allianceMemberMakeMember(item.member.getId(), item.member.getName(), allianceID);
  else
    stationController.allianceMemberMakeKick(item.member.getId(), item.member.getName(), allianceID);
}

void AllianceOverviewUI::onAllianceSave() {
  const AlliancePtr& alliance = AllianceController::get().getCurrent();
  if (!alliance) return;
  const AllianceSettings wanted = options_->values();
  const bool describes = wanted.description != alliance->getDesc(),
             changesType = wanted.type != alliance->getType(),
             changesLevel = wanted.minDp != alliance->getMinimumDP();
  if (describes) stationController.allianceChangeDescription(wanted.description, allianceID);
  if (changesType) stationController.allianceChangeInvitationType(std::to_string(wanted.type), allianceID);
  if (changesLevel) stationController.allianceChangeMinDP(wanted.minDp, allianceID);
  // Without a change no answer comes, and the next one would be to somebody else's change.
  saving_ = describes || changesType || changesLevel;
  if (!saving_) options_->showSaved();
}

void AllianceOverviewUI::onAllianceLeave() {
  if (AllianceController::get().getStatus() == AllianceMember::FOUNDER)
    stationController.allianceDissolve(allianceID);
  else
    stationController.allianceLeave(player);
}

}  // namespace quennary
