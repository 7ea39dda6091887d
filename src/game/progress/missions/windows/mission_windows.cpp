/*
 * Drives two windows about a mission, one for its briefing and one for its completion. In both,
 * show() stores the mission and sets the options ahead of open(), because build() reads the stored
 * mission. The texts, art and reward come from MissionBriefing and MissionCelebration.
 */
#include "game/progress/missions/windows/mission_windows.h"

#include "game/assets/sound/sound_manager.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/progress/missions/windows/mission_pages.h"

namespace quennary {

void UIMissionView::show(MissionPtr mission, std::function<void()> onClose) {
  // A repeated call for the mission already on view changes nothing: its `onClose` is dropped and
  // the earlier one stays.
  if (isOpen() && mission == mission_) return;
  hide();
  mission_ = std::move(mission);
  onClose_ = std::move(onClose);
  const bool docked = Global::gamestate->isInState(GAMESTATE_STATION);
  options.blackout = docked ? 0.95f : 0.7f;
  options.closesBeside = !docked;
  MissionBriefing::chooseArt(options, *mission_);
  open();
}

void UIMissionView::build() {
  MissionBriefing::fill(whileOpen_, *ui, mission_, ServerRequest::Dialog::classic);
  const auto start = [this] {
    MissionBriefing::explain(*mission_);
    close();
  };
  button("closebtn", start);
  if (MissionBriefing::hasStartButton(*mission_)) mainButton("startbtn", start);
}

void UIMissionView::dismissed() {
  // Emptied before the call, so the callback runs once at most and may itself call show() with a
  // new one.
  if (const auto callback = std::exchange(onClose_, nullptr)) callback();
}

void UIMissionComplete::show(MissionPtr mission, bool force) {
  hide();
  collectable_ = false;
  if (!mission->isComplete()) return;
  // Comes back here with `force` set after the talk, and the check for completeness runs again
  // then.
  if (!force) return MissionCelebration::afterTalk(*mission, [this, mission] { show(mission, true); });
  mission_ = std::move(mission);
  options.blackout = Global::gamestate->isInState(GAMESTATE_STATION) ? 0.9f : 0;
  MissionCelebration::chooseArt(options);
  open();
}

void UIMissionComplete::build() {
  Global::sounds->play("10_mission_fertig_kurz", 0.8);
  Global::sounds->play("Missions_05", 0.5, 1.5);
  MissionCelebration::fill(whileOpen_, *ui, *mission_);
  collectable_ = true;
  mainButton("sharebtn", [this] { close(); });
}

void UIMissionComplete::close() {
  // Set at the end of build() and cleared here, so a second close() collects nothing. collect()
  // needs the ui and therefore precedes the base class's close().
  if (isOpen() && std::exchange(collectable_, false)) MissionCelebration::collect(*ui, *mission_);
  UIWindow::close();
}

}  // namespace quennary
