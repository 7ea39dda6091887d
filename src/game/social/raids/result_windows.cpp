#include "game/social/raids/result_windows.h"

#include <fmt/format.h>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/pictures/pictures.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/social/raids/instance_mission_info.h"
#include "game/windows/popups/alert.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/toolkit/rotators.h"
#include "game/windows/toolkit/star_bursts.h"
#include "rules/items.h"

namespace quennary {
namespace {

constexpr Duration kUntilResult = 3s, kUntilExit = 3s;
constexpr size_t kRewardSlots = 5;
constexpr float kRewardGap = 10, kRewardScale = 0.7f;
constexpr double kBetweenRewards = 0.35;

/// A refusal without a reason answers a second tap, and needs no words.
void explainRefusal(const Value& answer) {
  if (!answer.has("reason")) return;
  const std::string key = fmt::format("raid_refused.{}.text", answer["reason"].view());
  showAlert(
      {.title = "raid_refused.title", .description = Global::_lnR(key, "%detail", answer["detail"].text())});
}

}  // namespace

InstanceResultWindow::InstanceResultWindow(const char* name, const char* art, const char* titleKey)
    : UIWindow({.name = name, .art = art, .closable = false, .layer = UILayer::classic}),
      titleKey_(titleKey) {
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { pending_.reset(); });
}

void InstanceResultWindow::showSoon(const Value& result) {
  Global::engine->clock.after(pending_, kUntilResult, [this, result] { show(result); });
}

void InstanceResultWindow::show(const Value& result) {
  result_ = result;
  open();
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
  ui->clip("rays")->add(make<SunRotator>(theme::kGold))->setScale(0.3f);
  showRewards();
  for (const char* part : {"btncollect", "btnlabel"}) {
    setVisible(part, false);
    Global::engine->clock.after(whileOpen_, kUntilExit, [this, part] { setVisible(part, true); });
  }
}

void UIInstanceSuccess::showRewards() {
  const Value& rewards = result_["rewards"];
  const size_t shown = std::min(rewards.size(), kRewardSlots);
  const float step = ui->part("reward1")->localBounds().width + kRewardGap;
  const auto stars = ui->add(make<StarBurst2Gpu>());
  for (size_t i = 0; i < kRewardSlots; ++i) {
    const std::string path = fmt::format("reward{}", i + 1);
    const DisplayObjectPtr slot = ui->part(path);
    slot->visible = i < shown;
    if (i >= shown) continue;
    // The recipe has a full row; a shorter one is centred.
    slot->x += step * float(kRewardSlots - shown) / 2;
    const int type = rewards.at(i).at(0).number();
    const std::string item = Global::basePlayer->getItemType(type).name;
    const std::string art = type == item::kCredits ? "credits" : item;
    const auto picture = ui->clip(path + "/icon")->add(make<LoaderImage>("station/default", art, true));
    picture->setScale(kRewardScale);
    setText(path + "/amount", Utils::numberFormat(rewards.at(i).at(1).real()));
    setText(path + "/itemname", Global::_ln(item + ".name"));
    const Point middle{slot->x + step / 2, slot->y + step / 2};
    Global::engine->motion.tween(whileOpen_, slot, 0.5)
        .from("alpha", 0)
        .from("y", slot->y + step / 4)
        .delay(kBetweenRewards * double(i + 1))
        .ease(Ease::backOut)
        .begins([stars, middle] { stars->explosion(middle.x, middle.y); });
  }
}

UIInstanceFailure::UIInstanceFailure()
    : InstanceResultWindow("raid-lost", "UI_INSTANCE_FAILED", "window_raid_mission_fail.title") {
  Global::server->addExtensionListener(scope_, "pve_instance_failed",
                                       [this](const Value& news) { showSoon(news); });
  Global::server->addExtensionListener(scope_, "pve_instance_data", explainRefusal);
}

void UIInstanceFailure::build() {
  const auto queen = ui->clip("queen")->add(make<LoaderImage>("raids", "queen", true));
  queen->setScale(0.5f);
  Global::engine->motion.tween(whileOpen_, queen, 2).from("y", -5).to("y", 5).ease(Ease::sineInOut).yoyo();
  buildFrame("exitbtn");
  std::string text = Global::_ln("window_raid_mission_fail.desc");
  const std::string_view reason = result_["reason"].view();
  if (reason == "time_limit_reached") text += "\n" + Global::_ln("window_raid_mission_fail_time.desc");
  if (reason == "outpost_destroyed") text += "\n" + Global::_ln("window_raid_mission_fail_outpost.desc");
  setText("desc", text);
  setText("exitlabel", Global::_ln("window_raid_mission_fail_button_exit.title"));
}

}  // namespace quennary
