/*
 * Decides what comes before a mission's pop-up: an introduction, a closing talk or nothing. The
 * opening of the pop-up is handed on as a callback, to run after the talk, or at once when there
 * is none.
 */
#include "game/progress/missions/windows/mission_intro.h"

#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/progress/missions/giver_art.h"
#include "game/progress/missions/mission_controller.h"
#include "game/progress/missions/mission_reports.h"
#include "game/progress/missions/windows/mission_pages.h"
#include "game/progress/missions/windows/missions_popup.h"
#include "game/tutorial/talks/npc_dialog.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {

void UIMissionIntro::show(const MissionPtr& mission) {
  // Marked before anything is shown, so that openMission() doesn't introduce the mission again.
  mission->markViewed();
  Global::requests->unsetShipAsTarget();
  MissionReports::introduced(*mission);
  // The callback shares ownership, so the mission outlives a talk during which it is dropped from
  // the controller.
  const auto openPopup = [mission] { PopupManager::open<MissionsPopup>(mission); };
  const std::string talk = mission->getStoryName() + "_intro";
  const std::string text = "story." + mission->getStoryName() + ".intro.text";
  const std::string speaker = speakerOfGiver(mission->getStory().getGiver());
  // A full talk is preferred, then a single text, spoken by "girl" if the giver has no speaker.
  // With neither, the pop-up opens directly.
  if (UINpcStoryTalk::hasDialog(talk))
    Global::gpuUI->get<UINpcStoryTalk>().startTalk(talk, openPopup);
  else if (Global::_lnCheck(text))
    Global::gpuUI->get<UINpcDialog>().showSingle(text, speaker.empty() ? "girl" : speaker, openPopup);
  else
    openPopup();
  Global::sounds->play("09_neue_mission_lang", 0.8);
}

void UIMissionIntro::missionintro() {
  if (const MissionPtr mission = MissionController::get().getSomeCompletedMission()) show(mission);
}

void openMission(const MissionPtr& mission) {
  // A pop-up that is already open is left as it is.
  if (!mission || PopupManager::getPopupByClass<MissionsPopup>()) return;
  if (mission->isFirstMission() && !mission->isViewed()) return UIMissionIntro::show(mission);
  const auto openPopup = [mission] { PopupManager::open<MissionsPopup>(mission); };
  if (mission->isComplete())
    MissionCelebration::afterTalk(*mission, openPopup);
  else
    openPopup();
}

}  // namespace quennary
