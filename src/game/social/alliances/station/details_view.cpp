#include "game/social/alliances/station/details_view.h"

#include "base/words.h"
#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/prices.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

constexpr float kSideWidth = 270;
constexpr int kUsualWeeklyReward = 1000;

/// A caption with its value at the right.
std::shared_ptr<TextField> addStatsRow(LayoutGroup& to, const char* key, const char* icon = nullptr) {
  const auto line = to.add(make<LayoutGroup>(row(4, {}, Vertical::middle)));
  line->add(fittedLabel(Global::_ln(key), 110, theme::text(19, theme::kQuiet)));
  const TextStyle style = amountStyle(20, icon ? theme::kGold : theme::kText, Align::right);
  const auto value = line->add(fittedLabel("", icon ? 100 : 132, style));
  if (icon) line->add(stationImage(icon));
  return value;
}

}  // namespace

AllianceHeader::AllianceHeader(bool isMember) {
  name = "header";
  setSize(kAllianceWidth, 186);
  setBackground(stretchableImage("station_alliance_alliance_header_back"));
  emblem_ = add(make<AllianceEmblem>(96), {.left = 16, .top = 14});
  name_ = add(fittedLabel("", 520, theme::heading(32)), {.left = 126, .top = 12});
  TextStyle style = theme::text(20, theme::kQuiet);
  style.shrink = true;
  description_ = add(theme::label("", style, 520), {.left = 126, .top = 56});
  description_->setSize(520, 54);

  const auto figures = add(make<LayoutGroup>(row(6)), {.left = 14, .bottom = 12});
  score_ = figures->add(make<AllianceFigure>("alliance.total_score.text", 152, theme::kGold));
  members_ = figures->add(make<AllianceFigure>("alliance.member.text", 152));
  type_ = figures->add(make<AllianceFigure>("alliance.invitation_type.text", 152));
  minimum_ = figures->add(make<AllianceFigure>("alliance.minimum_dp_level.text", 152));

  const auto side = add(make<LayoutGroup>(column(2, 10, Align::centre, Vertical::middle)),
                        {.top = 8, .right = 8, .bottom = 8});
  side->setSize(kSideWidth, 0);
  if (isMember) {
    side->setBackground(theme::inset());
    const auto title = side->add(make<LayoutGroup>(row(6, {}, Vertical::middle)));
    title->add(stationImage("station_alliance_weekly_icon"))->setScale(0.7f);
    title->add(theme::label(Global::_ln("alliance.weekly_ranking.text"), theme::heading(22, theme::kGold)));
    weekRank_ = addStatsRow(*side, "alliance.weekly_rank.text");
    weekDp_ = addStatsRow(*side, "alliance.weekly_dp.text");
    weekTime_ = addStatsRow(*side, "alliance.weekly_timeleft.text");
    const CustomPrice reward =
        Global::basePlayer->part<CustomPriceList>().getPriceByName(alliance_rules::kWeeklyReward);
    addStatsRow(*side, "alliance.weekly_first_place_reward.text", "station_alliance_weekly_solar")
        ->setText(Utils::numberFormat(reward ? reward.getAmount() : kUsualWeeklyReward));
    return;
  }
  side->setLayout(anchored());
  const LayoutWish middle{.across = 0, .down = 0};
  join_ = side->add(stationButton("join", "alliance.join_button.name", theme::Role::main, 240, 64), middle);
  join_->visible = false;
  join_->onTriggered(scope_, [this] { joinTriggered(join_); });
  requestSent_ = side->add(fittedLabel(Global::_ln("alliance.request_send.text"), 240,
                                       theme::heading(24, theme::kSuccess, Align::centre)),
                           middle);
  requestSent_->visible = false;
}

void AllianceHeader::commitData(const Alliance& alliance) {
  const BasePlayer& player = *Global::basePlayer;
  emblem_->set(alliance.getName());
  name_->setText(trimmedText(alliance.getName()));
  description_->setText(trimmedText(alliance.getDesc()));
  score_->setNumber(double(alliance.getDpPoints()));
  members_->set(fmt::format("{}/{}", alliance.getMemberCount(), Alliance::MAX_MEMBERS));
  type_->set(Global::_ln(fmt::format("alliance.type_{}.text", alliance.getType())));
  minimum_->set(std::to_string(alliance.getMinimumDP()));
  if (!join_) {
    weekRank_->setText(Utils::numberFormat(alliance.getWeekCurrentRank()));
    weekDp_->setText(Utils::numberFormat(alliance.getWeekCurrentDP()));
    const double left = double(alliance.getWeekCompetitionTime()) - Global::server->getServerTime();
    weekTime_->setText(Utils::timeToCountDown(std::max(left, 0.0)));
    return;
  }
  moving_.reset();
  join_->setScale(1);
  requestSent_->setScale(1);
  join_->alpha = requestSent_->alpha = 1;
  const bool admits = alliance.admits(player.getDPLevel());
  requestSent_->visible = admits && alliance.hasRequestFrom(player.getServerUID());
  join_->visible = !requestSent_->visible;
  join_->setEnabled(admits);
}

void AllianceHeader::showRequestSent() {
  requestSent_->visible = true;
  join_->setEnabled(false);  // or the second half of a double tap would ask again
  moving_.reset();
  FrameClock& motion = Global::engine->motion;
  motion.tween(moving_, requestSent_, 0.5).from("alpha", 0).from("scale", 1.4).ease(Ease::cubicIn);
  motion.tween(moving_, join_, 0.2).to("alpha", 0).to("scale", 0).ease(Ease::cubicIn).then([this] {
    join_->visible = false;
  });
}

AllianceDetailsSubUI::AllianceDetailsSubUI(bool isMember) : header(add(make<AllianceHeader>(isMember))) {
  list_ = addList<MemberItem>("members", [] { return make<ListItemRendererUserRegular>(); });
  list_->addRows("managed", [this] {
    return make<ListItemRendererUserManaged>([this](const MemberItem& item) { increasePermissions(item); },
                                             [this](const MemberItem& item) { decreasePermissions(item); });
  });
  list_->chooseRows(
      [](const MemberItem& item, size_t) { return Name(item.isManaged() ? "managed" : "regular"); });
  list_->tellApart([](const MemberItem& item) { return std::to_string(item.member.getId()); });
}

void AllianceDetailsSubUI::commitData(const Alliance& alliance) {
  header->commitData(alliance);
  const AllianceController& alliances = AllianceController::get();
  const bool founder = alliances.isMemberWithStatus(alliance.getName(), AllianceMember::FOUNDER);
  const bool leader = alliances.isMemberWithStatus(alliance.getName(), AllianceMember::LEADER);
  std::vector<MemberItem> items = byWeeklyPoints(alliance.getMembers());
  for (MemberItem& item : items) {
    const int status = item.member.getStatus();
    item.canBeFounder = founder && status == AllianceMember::LEADER;
    item.canBeLeader = founder && status == AllianceMember::MEMBER;
    item.canBeKicked = leader && status == AllianceMember::MEMBER;
  }
  list_->items()->set(std::move(items));
}

AllianceRequestsSubUI::AllianceRequestsSubUI(MemberAction accept, MemberAction decline) {
  addTitles("requests");
  list_ = addList<MemberItem>("askers", [=] { return make<ListItemRendererUserRequest>(accept, decline); });
}

void AllianceRequestsSubUI::commitData(const Alliance& alliance) {
  const std::vector<AllianceMember>& asking = alliance.getRequests();
  // First, so that the list knows which rows move.
  list_->items()->removeIf([&](const MemberItem& item) {
    return std::ranges::find(asking, item.member.getId(), &AllianceMember::getId) == asking.end();
  });
  list_->items()->set(byWeeklyPoints(asking));
  showEmptyNote(asking.empty() ? "alliance.empty_request_list.text" : "");
}

AllianceLeaveSubUI::AllianceLeaveSubUI(std::function<void()> leave) {
  addTitles("leave");
  const auto card = add(make<LayoutGroup>(column(24, 44, Align::centre)), {.widthPart = 1});
  card->setBackground(stretchableImage("station_alliance_alliance_header_back"));
  emblem_ = card->add(make<AllianceEmblem>(128));
  words_ = card->add(theme::label("", theme::text(24, theme::kText, Align::centre), 640));
  button_ = card->add(stationButton("confirm", "alliance.leave_button.text", theme::Role::danger, 300, 64));
  button_->onTriggered(scope_, std::move(leave));
}

void AllianceLeaveSubUI::commitData(const Alliance& alliance, bool isFounder) {
  const bool mustHandOver = isFounder && alliance.getMemberCount() != 1;
  const std::string stem = isFounder ? "alliance.dissolve" : "alliance.leave";
  emblem_->set(alliance.getName());
  words_->setText(Global::_ln(mustHandOver ? "alliance.leave_while_founder.text" : stem + "_confirm.text"));
  button_->setLabel(Global::_ln(stem + "_button.text"));
  button_->visible = !mustHandOver;
}

}  // namespace quennary
