#include "game/tutorial/explain/explanations.h"

#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"
#include "game/progress/missions/mission_controller.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/tutorial/screens/tutorial_picture.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "platform/device.h"

namespace quennary {
namespace {

std::string pictureForDevice(const std::string& stem) {
  return stem + (Device::current().touch ? "_MOBILE" : "_BROWSER");
}

std::function<void()> reporting(int step, std::function<void()> ok) {
  return [step, ok = std::move(ok)] {
    AmplitudeTracker::sendTutorialStep(step);
    if (ok) ok();
  };
}

}  // namespace

void UIFlyExplain::show(std::function<void()> ok) {
  if (isOpen()) return;
  UITutorialScreen::show({"fly_explain.title", "fly_explain.text", pictureForDevice("TUTORIAL_NAVIGATE")},
                         reporting(19, std::move(ok)));
}

void UINukeExplain::show(std::function<void()> ok) {
  if (isOpen()) return;
  UITutorialScreen::show(
      {"nuke_explain.title", "nuke_explain.text", pictureForDevice("TUTORIAL_ANIMATION_NUCLEAR")},
      reporting(23, std::move(ok)));
}

void ExplainScreen::explain(std::string art, std::string keys, std::function<void()> ok) {
  if (isOpen()) return;
  options.art = std::move(art);
  keys_ = std::move(keys);
  ok_ = std::move(ok);
  open();
}

void ExplainScreen::build() {
  setText("tutorial_title", Global::_ln(keys_ + ".title"));
  setText("tutorial_text", Global::_ln(keys_ + ".text"));
  for (const char* unused : {"bg", "nobtn"}) ui->part(unused)->visible = false;
  animateTutorialArt(whileOpen_, *ui);
  mainButton("gobtn", [this] {
    hide();
    if (ok_) ok_();
  });
}

void UIProductionTutorialStart::show(bool startInStation) {
  const auto start = reporting(14, [] { Global::requests->startProductionTutorial(); });
  if (startInStation)
    explain("UI_CRAFTING_EXPLAIN", "startproductiontutorial_in_station", start);
  else
    explain("UI_PRODUCTION_TUTORIAL", "startproductiontutorial", start);
}

void UIUpgradeShipExplain::offer() {
  constexpr char kMission[] = "upgrade_unicorn_1";
  const MissionController& missions = MissionController::get();
  if (missions.hasActiveMission(kMission) && !missions.isMissionComplete(kMission))
    Global::gpuUI->get<UIUpgradeShipExplain>().show();
}

void UIProductionTutorialStart::offer() {
  const Achievements& goals = Achievements::get();
  if (Global::basePlayer->isInTutorial() || goals.isCurrentGoalTutorial()) return;
  if (!goals.isComplete("tutorial_install_repairkit")) Global::gpuUI->get<UIProductionTutorialStart>().show();
}

void UIProductionTutorialStart::offerAtFactory() {
  if (!Achievements::get().isComplete("tutorial_fly_to_moonstone_sector"))
    Global::gpuUI->get<UIProductionTutorialStart>().show(true);
}

}  // namespace quennary
