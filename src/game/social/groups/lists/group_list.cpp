#include "game/social/groups/lists/group_list.h"

#include <fmt/format.h>

#include <algorithm>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/social/groups/creation/select_objective.h"
#include "game/social/groups/dialogs/group_widgets.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/groups/hud/sector_preview.h"
#include "game/social/groups/lists/active_group.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr Duration kRowFade = 300ms;

std::string shipSizeName(int size) {
  return Global::_ln(fmt::format("ship_size_{}.text", size == 1   ? "assault"
                                                      : size == 2 ? "battle"
                                                                  : "capital"));
}

}  // namespace

UIFightGroupList::UIFightGroupList()
    : UIWindow({.name = "group-list", .art = "UI_FIGHTGROUP_LIST", .frame = Frame::standard}) {}

void UIFightGroupList::show() {
  if (!isOpen() && Global::getPlayer()) open();
}

void UIFightGroupList::build() {
  list_ = GroupRowList::addTo(*ui);
  mainButton("confirmbtn", [this] {
    hide();
    Global::gpuUI->get<UIFightGroupSelectObjective>().show();
  });
  closeOnJoining(whileOpen_, *this);
  auto& bus = *Global::dispatcher;
  // This comes whenever a group is added or removed.
  bus.addEventListener(whileOpen_, FightGroupEvent::GROUPLIST_UPDATE, [this] { resetList(); });
  bus.addEventListener(whileOpen_, FightGroupEvent::JOIN_REQUEST_DECLINED, [this] { refresh(); });
  for (const auto notice :
       {FightGroupEvent::ADD_MEMBER, FightGroupEvent::REMOVE_MEMBER, FightGroupEvent::KICK_MEMBER})
    bus.addEventListener(whileOpen_, notice, [this](const FightGroupEvent& event) { recount(*event.group); });
  bus.addEventListener(whileOpen_, FightGroupEvent::JOIN_REQUEST_ACCEPTED,
                       [this](const FightGroupEvent& event) { showMembers(event.name, false); });
  Global::engine->clock.every(whileOpen_, 1s, [this] { refresh(); });
  resetList();
}

void UIFightGroupList::resetList() {
  if (!list_) return;
  rebuild_.reset();
  rows_.clear();
  list_->clearRows();
  const std::vector<GroupPtr> groups = Global::getGroupController()->getGroupList();
  for (const GroupPtr& group : groups)
    if (!group->hasStarted()) addRow(*group);
  setText("infolabel",
          fmt::format("{} {}", groups.size(), Global::_ln("fightgroup.x_groups_in_sector.name")));
  setVisible("header", !groups.empty());
  setVisible("empty", rows_.empty());
  // Those that have taken off are on the mission board.
  setText("empty/notitemslabel",
          Global::_ln(groups.empty() ? "nofightgroupsavailable.name" : "groups_under_way.name"));
  refresh();
}

void UIFightGroupList::addRow(const Group& group) {
  const auto art = list_->addRow("UI_FIGHTGROUP_LISTROW");
  rows_.push_back({group.getName(), art});
  art->name = Name(fmt::format("row{}", rows_.size()));
  showObjectiveIcon(*art, group.getObjective());
  art->text("objective")->setText(group.getDisplayGroupName());
  const SectorPtr target = Global::getSector()->getSector(group.getJumpLocation());
  art->text("sectorname")->setText(target ? target->getDisplayName() : "");
  art->text("classname")->setText(target ? shipSizeName(target->getMinSize()) : "");
  if (const SectorPtr sector = Global::getSector()->getSector(group.getLocation())) {
    const std::string icon =
        GroupSectorPreview::materialIconOf(*sector, {.smallMaterials = true, .primaryFirst = true});
    if (Global::models->has(icon))
      art->get<Container>("mat")->add(Global::models->getDisplay(icon))->centrePivot();
  }
  button(art->part("members"), [this, shown = group.getName()] { showMembers(shown, true); });
  button(art->part("joinrequest"), [this, wanted = group.getName()] { join(wanted); });
}

void UIFightGroupList::recount(Group& group) {
  const auto row = std::ranges::find(rows_, group.getName(), &Row::group);
  if (row == rows_.end()) return;
  row->recounted = true;
  // Now that somebody has come or gone, the leader may decide otherwise.
  group.requestSended = group.requestDeclined = false;
  refresh();
}

void UIFightGroupList::refresh() {
  for (Row& row : rows_) {
    const GroupPtr group = Global::getGroupController()->getGroup(row.group);
    if (!group || row.leaving) continue;
    refreshRow(row, *group);
    if (!group->hasStarted()) continue;
    row.leaving = true;
    row.art->touchable = false;
    Global::engine->motion.tween(whileOpen_, row.art, 0.3).to("alpha", 0);
    rebuild_.reset();
    Global::engine->clock.after(rebuild_, kRowFade, [this] { resetList(); });
  }
}

void UIFightGroupList::refreshRow(Row& row, const Group& group) {
  const ClipSprite& art = *row.art;
  const double wait = group.getTimeToTakeoff();
  art.text("takeoff")->setText(wait > 0 ? Utils::timeToCountDown(wait)
                                        : Global::_ln("fightgroup.waiting.text"));
  art.text("bonusamount")->setText("+" + percentText(group.getGroupBonus()));
  const int count = group.getMemberCount(), size = group.getMaxMemberCount();
  const bool full = count >= size, asked = !full && (group.requestSended || group.requestDeclined);
  art.text("size")->setText(full ? Global::_ln("full.name") : fmt::format("{}/{}", count, size));
  art.text("size")->setColor(full ? GroupColor::bad : row.recounted ? GroupColor::good : GroupColor::plain);
  for (const char* part : {"joinrequest", "joinlabel"}) art.part(part)->visible = !full && !asked;
  const auto pending = art.text("pendingtext");
  pending->visible = asked;
  pending->setText(Global::_ln(group.requestDeclined ? "declined.name" : "pending.name"));
  pending->setColor(group.requestDeclined ? GroupColor::bad : GroupColor::good);
}

void UIFightGroupList::join(const std::string& wanted) {
  FightGroupController& groups = *Global::getGroupController();
  const GroupPtr group = groups.getGroup(wanted);
  if (!group || group->hasStarted()) return;
  if (groups.sendGroupRequest(wanted))
    hide();
  else
    refresh();
}

void UIFightGroupList::showMembers(const std::string& group, bool backToList) {
  Global::gpuUI->get<UIFightGroupActive>().show(group, backToList);
  hide();
}

void UIFightGroupList::closed() {
  rebuild_.reset();
  rows_.clear();
  list_ = nullptr;
}

}  // namespace quennary
