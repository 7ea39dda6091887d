/*
 * Shows one mission as either a briefing or a celebration. The constructor chooses once, and
 * initPopup() and close() follow that choice, so a mission that completes under its open briefing
 * is not celebrated by this object.
 */
#include "game/progress/missions/windows/missions_popup.h"

#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/progress/missions/windows/mission_pages.h"
#include "game/services/analytics/simplest_tracker.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {

// `celebrates_` is read from the member because `shown` has been moved from by then; `mission`
// must stay declared ahead of it.
MissionsPopup::MissionsPopup(MissionPtr shown)
    : mission(std::move(shown)), celebrates_(mission->isComplete()) {
  options.frame = Frame::none;
  options.blackout = 0.7f;
  if (celebrates_)
    MissionCelebration::chooseArt(options);
  else
    MissionBriefing::chooseArt(options, *mission);
}

void MissionsPopup::initPopup() {
  if (celebrates_) {
    MissionCelebration::fill(whileOpen_, *ui, *mission);
    mainButton("sharebtn", [this] { close(); });
  } else {
    MissionBriefing::fill(whileOpen_, *ui, mission, ServerRequest::Dialog::alert);
    if (MissionBriefing::hasStartButton(*mission))
      mainButton("startbtn", [this] {
        MissionBriefing::explain(*mission);
        close();
      });
  }
  mission->markViewed();
  // The event's mission is not compared with this one: any completion closes the pop-up.
  Global::dispatcher->addEventListener(
      whileOpen_, MissionEvent::MISSION_COMPLETED, [this](const MissionEvent& event) {
        Global::tracker->sendEvent("Mission", "MissionComplete", event.mission, "1");
        close();
      });
}

void MissionsPopup::close() {
  // Once closed, a further call ends here and sends no second request.
  if (!isOpen()) return;
  if (celebrates_ && ui)
    MissionCelebration::collect(*ui, *mission);
  else
    Global::requests->skipAchievement("tutorial_change_mission", 1);
  PopupBase::close();
}

}  // namespace quennary
