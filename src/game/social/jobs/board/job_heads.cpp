#include "game/social/jobs/board/job_heads.h"

#include "controls/press.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/progress/missions/heads/mission_heads.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/groups/hud/sector_preview.h"
#include "game/social/groups/lists/active_group.h"
#include "game/social/jobs/board/job_board.h"
#include "game/social/jobs/dialogs/leader_options.h"
#include "game/social/jobs/job_list.h"
#include "game/social/pvp/quickmatch_search.h"
#include "game/space/hud/status/player_status.h"
#include "game/space/map/map_rules.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr std::string_view kOfferHead = "UI_MISSION_HEAD_JOBOFFER", kMissionHead = "UI_MISSION_HEAD_JOB";
constexpr std::string_view kRaidHead = "UI_MISSION_HEAD_JOB_INSTANCE", kMatchHead = "PVP_WAIT_BUTTON";
constexpr const char* kClassIcons[UnitClass::count] = {"huntericon", "tankicon", "supportericon",
                                                       "fightericon"};
constexpr Duration kHelpNoticeTime = 5s;

const GroupPtr& ownGroup() { return Global::getGroupController()->getCurrentGroup(); }

bool mayCallForHelp(const Group& group) {
  const FightGroupController& groups = *Global::getGroupController();
  return groups.isLeader() && group.getMemberCount() < group.getMaxMemberCount() && !isAtHome() &&
         !groups.getCurrentHelpRequest();
}

void fillHolder(Container& holder, const DisplayObjectPtr& icon) {
  holder.clear();
  if (icon) holder.add(icon);
}

}  // namespace

bool JobHeads::setHead(std::string_view model, const char* name) {
  if (model == model_) return false;
  clear();
  UIPlayerStatus& status = Global::gpuUI->get<UIPlayerStatus>();
  model_ = model;
  head_ = status.getJobHeadContainer()->add(Global::models->getClip(model));
  head_->name = Name(name);
  status.getMissionHeads().setJobShown(true);
  Global::engine->motion.tween(shown_, head_, 0.18).from("alpha", 0);
  return true;
}

void JobHeads::clear() {
  if (!head_) return;
  shown_.reset();
  notice_.reset();
  noticed_ = Group::State::unset;
  model_ = {};
  std::exchange(head_, nullptr)->removeFromParent();
  UIMissionHeads::current()->setJobShown(false);
}

// The job-offer head.

void JobHeads::addJobOfferHead(Offer state) {
  if (setHead(kOfferHead, "joboffer")) {
    onPress(shown_, *head_->part("toggle/open"), [this] { board_.showToggle(true); });
    onPress(shown_, *head_->part("toggle/close"), [this] { board_.hide(); });
  }
  head_->part("toggle")->visible = state == Offer::toggle;
  head_->part("normalbtn")->visible = state == Offer::plain;
  showBoardOpen(board_.isRevealed());
}

void JobHeads::showBoardOpen(bool open) const {
  if (model_ != kOfferHead) return;
  head_->part("toggle/open")->visible = !open;
  head_->part("toggle/close")->visible = open;
}

bool JobHeads::hideJobOfferHead() {
  if (model_ != kOfferHead) return false;
  board_.withdraw();
  return true;
}

// The job head.

void JobHeads::removeJobHead() {
  if (model_ != kOfferHead) clear();
}

void JobHeads::addJobHead(const GroupMissionJob& job) {
  const std::string_view model = job.isPVPMatch()          ? kMatchHead
                                 : job.isInstanceMission() ? kRaidHead
                                                           : kMissionHead;
  if (!setHead(model, "jobhead")) return;
  if (model == kMatchHead) {
    head_->text("title")->setText(Global::_ln("pvpmatch.searching.label"));
    return onPress(shown_, *head_, [] { Global::gpuUI->get<UIPVPQuickmatchSearch>().show(); });
  }
  onPress(shown_, *head_->part("trigger"), [this] { openGroupWindows(); });
  if (model == kRaidHead) return;
  onPress(shown_, *buttonIn(*head_->clip("head")), [] { Global::getGroupController()->leaveForHome(); });
  onPress(shown_, *buttonIn(*head_->clip("helprequest")), [this] {
    board_.showHelpUnitSelect([](int type) { Global::getGroupController()->requestFightgroupHelp(type); });
  });
}

void JobHeads::updateJobHead() {
  const GroupPtr group = ownGroup();
  if (!group) return removeJobHead();
  // A running match or raid has a HUD of its own in this place.
  const Sector& here = *Global::getSector()->getCurrent();
  if ((group->isPVPMatch() && group->hasStarted()) || here.isInstanceSector()) return clear();
  const GroupMissionJob job(group);
  addJobHead(job);
  if (model_ == kMatchHead) return;
  head_->text("trigger/count")->setText(std::to_string(group->getMemberCount()));
  if (model_ == kRaidHead) return showRaidMarks(*head_->clip("trigger"), *group);
  showKind(job);
  showTarget(*group);
  showState(*group);
}

void JobHeads::showKind(const GroupMissionJob& job) const {
  const bool red = Global::basePlayer->getFactionId() == 1;
  const std::pair<const char*, bool> marks[] = {{"pirate", job.isPirateMission()},
                                                {"storm", job.isStormMission()},
                                                {"alert", job.isAlertMission()},
                                                {"pvp1", job.isPVPMission() && red},
                                                {"pvp2", job.isPVPMission() && !red}};
  for (const auto& [mark, shown] : marks) head_->clip("trigger")->part(mark)->visible = shown;
}

void JobHeads::showTarget(const Group& group) const {
  const SectorPtr target = Global::getSector()->getSector(group.getJumpLocation());
  const DisplayObjectPtr icon = target ? makeMaterialIcon(yieldOf(*target).material, 3) : nullptr;
  fillHolder(*head_->get<Container>("trigger/material"), icon);
  head_->part("trigger/plain")->visible = !icon;
}

void JobHeads::showState(const Group& group) {
  using State = Group::State;
  const State state = group.getState();
  const bool isNotice = state == State::help || state == State::backup;
  head_->part("head")->visible = state == State::waiting && !Global::getGroupController()->isLeavingForHome();
  head_->part("backuprequest")->visible = state == State::help;
  head_->part("backup")->visible = state == State::backup;
  head_->part("miningtime")->visible = state == State::material;
  head_->part("helprequest")->visible =
      mayCallForHelp(group) && !isNotice && state != State::waiting && state != State::material;
  if (std::exchange(noticed_, state) != state) notice_.reset();
  if (state == State::material) showMiningTime();
  if (!isNotice) return;
  const auto panel = head_->clip(state == State::help ? "backuprequest" : "backup");
  for (int type = 0; type < UnitClass::count; ++type)
    panel->part(kClassIcons[type])->visible = type == group.getStateParams().type;
  head_->text("backup/username")->setText(group.getStateParams().name);
  Global::engine->clock.after(notice_, kHelpNoticeTime, [this, state] {
    if (ownGroup() && ownGroup()->getState() == state) ownGroup()->setState(State::clear);
    updateJobHead();
  });
}

/// What can be mined here, and for how long.
void JobHeads::showMiningTime() {
  const std::string ore = Global::getSector()->getCurrent()->getPrimaryMaterial();
  fillHolder(*head_->get<Container>("miningtime/sector"), makeMaterialIcon(ore, 2));
  const auto tick = [this] {
    const double left = ownGroup() ? std::max(0., ownGroup()->getTimeToTakeoff()) : 0;
    head_->text("miningtime/timeleft")->setText(Utils::timeToCountDown(left));
  };
  notice_.reset();
  Global::engine->clock.every(notice_, 1s, tick);
  tick();
}

void JobHeads::openGroupWindows() const {
  board_.hide();
  if (Global::getGroupController()->choosesWay())
    Global::gpuUI->get<UIGroupLeaderOptionsDialog>().show();
  else
    Global::gpuUI->get<UIFightGroupActive>().show();
}

}  // namespace quennary
