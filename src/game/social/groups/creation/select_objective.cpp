#include "game/social/groups/creation/select_objective.h"

#include "game/core/global.h"
#include "game/social/groups/creation/creation_windows.h"
#include "game/social/groups/dialogs/group_widgets.h"
#include "game/space/map/map_rules.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr struct {
  const char* name;
  std::string_view objective;
  bool needsAlert = false;
} kObjectiveRows[] = {{"match", Objective::deathmatch},
                      {"pirates", Objective::pirateConquer},
                      {"storm", Objective::storm},
                      {"alert", Objective::factionAlert, true},
                      {"alertkill", Objective::killAlert, true},
                      {"conquer", Objective::conquer},
                      {"kill", Objective::kill}};

}  // namespace

UIFightGroupSelectObjective::UIFightGroupSelectObjective()
    : UIWindow(
          {.name = "group-objective", .art = "UI_CHOOSE_FIGHTGROUP_OBJECTIVE", .frame = Frame::standard}) {}

void UIFightGroupSelectObjective::show() {
  if (!isOpen() && Global::getPlayer()) open();
}

void UIFightGroupSelectObjective::build() {
  closeOnJoining(whileOpen_, *this);
  const auto list = GroupRowList::addTo(*ui);
  const bool alert = MapPilot::current().alertStarted;
  for (const auto& entry : kObjectiveRows) {
    if (entry.needsAlert && !alert) continue;
    const bool match = entry.objective == Objective::deathmatch;
    const auto row = list->addRow(match ? "UI_GROUP_OBJECTIVE_ROW_DEATHMATCH" : "UI_GROUP_OBJECTIVE_ROW");
    row->name = Name(entry.name);
    row->text("objective")->setText(Global::_ln(entry.objective));
    // The match is fought for the own side, whose emblem is the mark of defending.
    showObjectiveIcon(*row, match ? Objective::defend : entry.objective);
    button(row->part("objectiveselectbtn"), [this, objective = entry.objective] { select(objective); });
    if (match) matchRow_ = row;
  }
}

void UIFightGroupSelectObjective::select(std::string_view objective) {
  const bool match = objective == Objective::deathmatch;
  if (marked_ && !match) return;
  const std::function<void()> marked = marked_;
  hide();
  if (marked)
    marked();
  else if (match)
    Global::gpuUI->get<UIFightGroupCreate>().show("", std::string(objective));
  else
    Global::gpuUI->get<UIFightGroupSelectLocation>().show(std::string(objective), true);
}

void UIFightGroupSelectObjective::markPVPDeathmatchObjective(std::function<void()> chosen) {
  if (marked_ || !matchRow_) return;
  marked_ = std::move(chosen);
  const DisplayObjectPtr target = matchRow_->part("objectiveselectbtn");
  arrow_.showArrow("tutorialarrow.select_pvp_mission.text", *ui, target, 0, int(target->height() / 2),
                   TutorialUIArrowGpu::LEFT_UP);
}

void UIFightGroupSelectObjective::closed() {
  arrow_.hide();
  marked_ = nullptr;
  matchRow_ = nullptr;
}

}  // namespace quennary
