#include "game/social/raids/result_windows.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/progress/levels/reward_tiles.h"
#include "game/social/raids/instance_mission_info.h"
#include "game/space/travel/jump.h"
#include "game/space/world/game_world.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/banners/honours.h"
#include "game/windows/popups/alert.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr Duration kUntilResult = 3s, kUntilExit = 3s;
constexpr double kUntilRewards = 0.7;
constexpr float kRaidEmblem = 330;

/// A refusal without a reason answers a second tap, and needs no words.
void explainRefusal(const Value& answer) {
  if (!answer.has("reason")) return;
  const std::string key = fmt::format("raid_refused.{}.text", answer["reason"].view());
  showAlert(
      {.title = "raid_refused.title", .description = Global::_lnR(key, "%detail", answer["detail"].text())});
}

}  // namespace

InstanceResultWindow::InstanceResultWindow(const char* name, const char* art, const char* titleKey)
    : UIWindow({.name = name,
                .art = art,
                .atlas = "results_dynamic",
                .closable = false,
                .layer = UILayer::classic}),
      titleKey_(titleKey) {
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::LOGGED_OUT, [this] { pending_.reset(); });
}

void InstanceResultWindow::showSoon(const Value& result) {
  Global::engine->clock.after(pending_, kUntilResult, [this, result] {
    Global::world->part<Jump>().afterJump(pending_, [this, result] { show(result); });
  });
}

void InstanceResultWindow::show(const Value& result) {
  result_ = result;
  open();
}

void InstanceResultWindow::closed() {
  if (Global::gamestate->comesBack()) showSoon(result_);
}

void InstanceResultWindow::buildFrame(std::string_view exitButton) {
  setText("title", Global::_ln(titleKey_));
  mainButton(exitButton, [this] {
    Global::gpuUI->get<UIInstanceMissionInfo>().prepareJump(Global::_ln(titleKey_), true);
    hide();
  });
}

UIInstanceSuccess::UIInstanceSuccess()
    : InstanceResultWindow("raid-won", "UI_INSTANCE_SUCCESS", "window_raid_mission_success.title") {
  Global::server->addExtensionListener(scope_, "pve_instance_success",
                                       [this](const Value& news) { showSoon(news); });
}

void UIInstanceSuccess::build() {
  buildFrame("btncollect");
  showScene(*ui, Scene::hiveWon);
  showHonour(whileOpen_, *ui->clip("emblem"), Honour::victory, kRaidEmblem);
  landEmblem(whileOpen_, ui->part("emblem"), *ui->clip("light"), kVictoryLight);
  std::vector<RewardItem> rewards;
  result_["rewards"].each([&](const Value& reward) {
    rewards.push_back(RewardItem::ofType(reward.at(0).number(), reward.at(1).real()));
  });
  showRewards(whileOpen_, *ui->clip("rewards"), rewards, kUntilRewards);
  Global::sounds->play("SFX_JINGLE1", SoundManager::FULL_VOLUME);
  for (const char* part : {"btncollect", "btnlabel"}) {
    setVisible(part, false);
    Global::engine->clock.after(whileOpen_, kUntilExit, [this, part] { setVisible(part, true); });
  }
}

UIInstanceFailure::UIInstanceFailure()
    : InstanceResultWindow("raid-lost", "UI_INSTANCE_FAILED", "window_raid_mission_fail.title") {
  Global::server->addExtensionListener(scope_, "pve_instance_failed",
                                       [this](const Value& news) { showSoon(news); });
  Global::server->addExtensionListener(scope_, "pve_instance_data", explainRefusal);
}

void UIInstanceFailure::build() {
  showScene(*ui, Scene::hiveLost);
  Global::sounds->play("SFX_AMBOS", SoundManager::MID_VOLUME);
  buildFrame("exitbtn");
  std::string text = Global::_ln("window_raid_mission_fail.desc");
  const std::string_view reason = result_["reason"].view();
  if (reason == "time_limit_reached") text += "\n" + Global::_ln("window_raid_mission_fail_time.desc");
  if (reason == "outpost_destroyed") text += "\n" + Global::_ln("window_raid_mission_fail_outpost.desc");
  setText("desc", text);
}

}  // namespace quennary
