#include "game/social/alliances/station/member_rows.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/ui_element.h"

namespace quennary {
namespace {

constexpr float kMemberRowHeight = 76, kFiguresLeft = 390, kPanelLeft = 410, kPanelSlide = 60;
constexpr double kPanelSeconds = 0.3;

}  // namespace

std::vector<MemberItem> byWeeklyPoints(const std::vector<AllianceMember>& members) {
  std::vector<MemberItem> items;
  for (const AllianceMember& member : members) items.push_back({member});
  std::ranges::stable_sort(items, std::greater(),
                           [](const MemberItem& item) { return item.member.getWeeklyDp(); });
  return items;
}

ListItemRendererUserRegular::ListItemRendererUserRegular() {
  setSize(0, kMemberRowHeight);
  setBackground(stretchableImage("station_alliance_list_item_admin"));
  person_ = add(make<LayoutGroup>(row(12, {}, Vertical::middle)), {.left = 10, .down = 0});
  index_ = person_->add(fittedLabel("", 38, theme::heading(22, theme::kQuiet, Align::right)));
  avatar_ = person_->add(make<AvatarImage>(60));
  const auto words = person_->add(make<LayoutGroup>(column(0)));
  name_ = words->add(fittedLabel("", 240, theme::heading(23)));
  role_ = words->add(fittedLabel("", 240, theme::text(19, theme::kQuiet)));

  figures_ = add(make<LayoutGroup>(row(8, {}, Vertical::middle)), {.left = kFiguresLeft, .down = 0});
  dpLevel_ = figures_->add(make<LevelHexagon>(LevelHexagon::domination));
  xpLevel_ = figures_->add(make<LevelHexagon>(LevelHexagon::experience));
  rank_ = figures_->add(make<AllianceFigure>("global_rank.text", 110));
  helped_ = figures_->add(make<AllianceFigure>("times_helped.text", 100));
  weekDp_ = figures_->add(make<AllianceFigure>("alliance.member_weekly_dp.text", 120, theme::kGold));
}

void ListItemRendererUserRegular::show(const MemberItem& item) {
  item_ = item;
  const AllianceMember& member = item.member;
  name = member.getName().c_str();
  index_->setText(fmt::format("{}.", index() + 1));
  avatar_->setData(&member);
  name_->setText(member.getName());
  const int status = std::clamp(member.getStatus(), AllianceMember::MEMBER, AllianceMember::FOUNDER);
  role_->setText(Global::_ln(fmt::format("alliance.memberstatus_{}.text", status)));
  constexpr Rgb kRoleColors[] = {theme::kQuiet, theme::kAccent, theme::kGold};
  role_->setColor(kRoleColors[status - 1]);
  dpLevel_->set(member.getDPLevel());
  xpLevel_->set(member.getXPLevel());
  rank_->set(groupedRank(member.getRank()));
  helped_->setNumber(member.getTimesHelped());
  weekDp_->setNumber(member.getWeeklyDp());
}

std::shared_ptr<Button> ListItemRendererUserRegular::addAction(LayoutGroup& to, Name id, theme::Role role,
                                                               float width, MemberAction action) {
  const auto button = to.add(theme::button("", role, accentColor()));
  button->name = id;
  button->setSize(width, 56);
  button->onTriggered(scope_, [this, action = std::move(action)] { action(item_); });
  return button;
}

ListItemRendererUserManaged::ListItemRendererUserManaged(MemberAction increase, MemberAction decrease) {
  panel_ = add(make<LayoutGroup>(row(10, {}, Vertical::middle, Align::right)), {.down = 0});
  panel_->setSize(450, 56);
  raise_ = addAction(*panel_, "raise", theme::Role::main, 220, std::move(increase));
  lower_ = addAction(*panel_, "lower", theme::Role::danger, 220, std::move(decrease));
  open_ = add(theme::button(Icon::gear), {.right = 12, .down = 0});
  open_->name = "manage";
  open_->onTriggered(scope_, [this] { setOpen(true, kPanelSeconds); });
  close_ = add(theme::button(Icon::right), {.right = 12, .down = 0});
  close_->name = "collapse";
  close_->onTriggered(scope_, [this] { setOpen(false, kPanelSeconds); });
}

void ListItemRendererUserManaged::show(const MemberItem& item) {
  // A refill for another reason, such as a new message, leaves the panel under the player's finger.
  const bool same = item.member.getId() == item_.member.getId() && item.canBeFounder == item_.canBeFounder &&
                    item.canBeLeader == item_.canBeLeader;
  ListItemRendererUserRegular::show(item);
  if (!same) setOpen(false, 0);
  raise_->visible = item.canBeFounder || item.canBeLeader;
  raise_->setLabel(Global::_ln(item.canBeFounder ? "alliance.makefounder_button.name"
                                                 : "alliance.makeleader_button.name"));
  lower_->setLabel(Global::_ln(item.canBeFounder ? "alliance.makemember_button.name"
                                                 : "alliance.kick_member_button.name"));
}

void ListItemRendererUserManaged::setOpen(bool open, double seconds) {
  open_->visible = !open;
  close_->visible = open;
  panel_->touchable = open;
  sliding_.reset();
  const float left = open ? kPanelLeft : kPanelLeft + kPanelSlide;
  panel_->visible = seconds > 0;
  if (seconds == 0) {
    panel_->x = left;
    panel_->alpha = 0;
    for (const DisplayObjectPtr& figure : figures_->children()) figure->alpha = 1;
    return;
  }
  // A single button leaves room for the levels and the rank.
  for (const DisplayObjectPtr& figure : figures_->children())
    if (raise_->visible || figure == helped_ || figure == weekDp_)
      Global::engine->motion.tween(sliding_, figure, seconds).to("alpha", open ? 0 : 1);
  Global::engine->motion.tween(sliding_, panel_, seconds)
      .to("x", left)
      .to("alpha", open ? 1 : 0)
      .then([this, open] { panel_->visible = open; });
}

ListItemRendererUserRequest::ListItemRendererUserRequest(MemberAction accept, MemberAction decline) {
  index_->visible = false;
  role_->visible = false;
  helped_->visible = false;
  wish(figures_).left = 266;
  name_->setSize(176, name_->height());
  const auto answers = add(make<LayoutGroup>(row(8)), {.right = 10, .down = 0});
  addAction(*answers, "decline", theme::Role::plain, 148, std::move(decline))
      ->setLabel(Global::_ln("alliance.decline_request_button.name"));
  addAction(*answers, "accept", theme::Role::choice, 148, std::move(accept))
      ->setLabel(Global::_ln("alliance.accept_request_button.name"));
}

}  // namespace quennary
