#include "game/space/outposts/waves/wave_timer.h"

#include "base/words.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/space/outposts/waves/new_wave_begins.h"
#include "game/space/outposts/waves/pirate_waves.h"
#include "game/space/outposts/waves/wave_display.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr Duration kWaveRefresh = 250ms;

std::string timeLeft() {
  return Utils::timeToCountDown(Global::basePlayer->part<PirateWaves>().timeLeft(), true);
}

void writeWaveCounts(const ClipSprite& panel, const std::string& time) {
  panel.text("wavecount")->setText(std::to_string(Global::basePlayer->part<PirateWaves>().waveId()));
  panel.text("timecount")->setText(time);
}

}  // namespace

UIWaveTimer::UIWaveTimer(std::shared_ptr<ClipSprite> art) : art_(std::move(art)) {
  art_->visible = false;
  onPress(scope_, *art_->part("trigger"), [] {
    if (Global::getSector()->getCurrent()->getDangerLevel() > 0) Global::gpuUI->get<UIWaveDisplay>().show();
  });
  Global::engine->clock.every(scope_, kWaveRefresh, [this] { refresh(); });
}

void UIWaveTimer::refresh() {
  art_->visible = Global::basePlayer && Global::basePlayer->part<PirateWaves>().timeLeft() > 0 &&
                  !Global::gpuUI->get<UINewWaveBegins>().isShown() &&
                  !Global::gpuUI->get<UIWaveDisplay>().isOpen();
  if (art_->visible) writeWaveCounts(*art_, Global::_lnR("wave_timer.text", "<TIME>", timeLeft()));
}

void showWaveFacts(Scope& scope, const std::shared_ptr<ClipSprite>& panel) {
  const std::vector<int> materials = Global::getSector()->getCurrent()->getTransferableMaterials();
  const std::string material =
      materials.empty() ? "" : Global::basePlayer->getItemType(materials.front()).name;
  const auto icon = panel->get<Container>("as1");
  icon->clear();
  if (!material.empty()) icon->add(Global::models->getDisplay("big_" + lowerCase(material)))->centrePivot();
  panel->part("astroidslabel")->visible = !material.empty();
  panel->part("pirates")->visible = material.empty();
  writeWaveCounts(*panel, timeLeft());
  Global::engine->clock.every(scope, kWaveRefresh, [panel] { writeWaveCounts(*panel, timeLeft()); });
}

}  // namespace quennary
