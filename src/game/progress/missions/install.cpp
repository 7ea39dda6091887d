#include <fmt/format.h>

#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/missions/mission_controller.h"
#include "game/progress/missions/windows/mission_intro.h"
#include "game/progress/missions/windows/mission_windows.h"
#include "game/progress/missions/windows/missions_popup.h"
#include "game/tutorial/talks/npc_dialog.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

/// "fly_to_pirates 1/1 0/3; first_dp 12/40"
Value describeHeldMissions() {
  std::string text;
  if (!Global::basePlayer) return text;
  for (const MissionPtr& mission : MissionController::get().getMissions()) {
    text += (text.empty() ? "" : "; ") + mission->getName();
    for (const MissionTask& task : mission->getTasks())
      text += fmt::format(" {}/{}", task.getProgress(), task.getMaxProgress());
  }
  return text;
}

MissionPtr sampleMission(bool complete, bool tutorial = false) {
  const std::string name = "refine_for_first_weapon";
  Value data =
      Value::object({{"name", name},
                     {"is_tutorial_mission", tutorial},
                     {"mission_reward", Value::object({{"reward_credits", 1300}, {"reward_xp", 90}})}});
  int number = 0;
  const auto addTask = [&](const char* deed, const char* icon, int progress, int most) {
    ++number;
    data.set(fmt::format("task_{}", number), Value::object({{"name", name + "#" + deed},
                                                            {"current_value", complete ? most : progress},
                                                            {"max_value", most},
                                                            {"icon_name", icon},
                                                            {"skip_cost", 11},
                                                            {"sequence_number", number},
                                                            {"help_id", deed}}));
  };
  addTask("mine", "task_mine", 70, 70);
  addTask("refine", "task_refine", 18, 60);
  addTask("produce", "task_factory", 0, 1);
  const int giver = tutorial ? Story::TUTORIAL : Story::FACTION_LEADER;
  return std::make_shared<Mission>(
      Story(5, Value::object({{"name", "first_weapon"}, {"story_giver", giver}})), data);
}

void addMissionSamples(Features& features) {
  const Sample samples[] = {
      {"missions.popup", [] { PopupManager::open<MissionsPopup>(sampleMission(false)); }},
      {"missions.popup-guided", [] { PopupManager::open<MissionsPopup>(sampleMission(false, true)); }},
      {"missions.popup-complete", [] { PopupManager::open<MissionsPopup>(sampleMission(true)); }},
      {"missions.view", [] { Global::gpuUI->get<UIMissionView>().show(sampleMission(false)); }},
      {"missions.complete", [] { Global::gpuUI->get<UIMissionComplete>().show(sampleMission(true)); }},
      {"missions.intro", UIMissionIntro::missionintro},
      {"talks.story", [] { Global::gpuUI->get<UINpcStoryTalk>().startTalk("first_blood_intro"); }},
      {"talks.rivals", [] { Global::gpuUI->get<UINpcStoryTalk>().startTalk("first_vs_intro"); }},
      {"talks.empty", [] { Global::gpuUI->get<UINpcDialog>().showEmpty(); }},
      {"talks.dialog", [] {
         Global::gpuUI->get<UINpcDialog>().showDialog("mission.first_pvp.title", "mission.first_pvp.text",
                                                      "girl", {});
       }}};
  for (const Sample& sample : samples) features.add(sample);
}

}  // namespace

void installMissions(Features& features) {
  features.add(playerPart<MissionController>());
  features.add(ConsoleValue{"missions", describeHeldMissions});
  addMissionSamples(features);
}

}  // namespace quennary
