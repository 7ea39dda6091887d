#include "game/space/outposts/waves/wave_display.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/progress/missions/giver_art.h"
#include "game/progress/missions/mission.h"
#include "game/social/groups/hud/jump_countdowns.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/outposts/waves/pirate_waves.h"
#include "game/space/outposts/waves/wave_timer.h"
#include "game/space/ships/player.h"
#include "game/space/travel/training_sector_alert.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/banners/banner.h"
#include "game/windows/banners/honours.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/outposts.h"

namespace quennary {
namespace {

constexpr Duration kWaveShown = 5s, kEndingShown = 6s;
/// In the order of UIWaveDisplay::Panel. With the waves beaten nothing threatens the ship any more, so that
/// panel lies on it and leaves the room above to the splash of a reward.
constexpr struct {
  const char* art;
  Point offset;
} kPanels[] = {{"UI_NEXT_WAVEDISPLAY_BIG", Banner::kAboveShip},
               {"UI_WAVES_CLEARED", {}},
               {"UI_PIRATES_WON", Banner::kAboveShip}};

}  // namespace

UIWaveDisplay::UIWaveDisplay() : UIWindow({.name = "waves", .atlas = "wavedisplay_dynamic", .modal = false}) {
  Global::basePlayer->part<PirateWaves>().allCleared.connect(scope_, [this] { onAllWavesCleared(); });
  Global::dispatcher->addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] { hide(); });
}

void UIWaveDisplay::show(Panel panel) {
  panel_ = panel;
  options.art = kPanels[size_t(panel)].art;
  options.offset = kPanels[size_t(panel)].offset;
  open();
}

void UIWaveDisplay::onAllWavesCleared() {
  const Sector& sector = *Global::getSector()->getCurrent();
  if (sector.getRoyalFaction() > 0) {
    const bool held =
        sector.hasOutpost() && sector.getOutpost()->getOwnerFaction() == Global::basePlayer->getFactionId();
    Global::gpuUI->get<UITrainingSectorAlert>().show(held ? "own_royalfleet_defeted_enemy"
                                                          : "enemy_defeted_own_royalfleet_defeted");
  } else if (Global::getPlayer() && !Global::getPlayer()->hasGroup()) {
    showAllWavesCleared();
  }
}

void UIWaveDisplay::build() {
  button("trigger", [this] { finish(); });
  if (panel_ == Panel::running)
    showWave();
  else
    showEnding();
}

void UIWaveDisplay::showWave() {
  showWaveFacts(whileOpen_, ui->clip("newwave"));
  const auto left = std::chrono::milliseconds(int64_t(Global::basePlayer->part<PirateWaves>().timeLeft()));
  Global::engine->clock.after(whileOpen_, left > 0s ? std::min<Duration>(left, kWaveShown) : kWaveShown,
                              [this] { hide(); });
}

void UIWaveDisplay::showEnding() {
  const bool won = panel_ == Panel::cleared;
  const auto figure = ui->clip("charcontainer");
  showGiverFigure(*figure, won ? Story::FACTION_LEADER : Story::PIRATE);
  figure->setMask(ui->part("trigger")->boundsIn(figure.get()));
  showRays(*ui->clip("light"), won ? kVictoryLight : kDefeatLight, 0.62f);
  const std::string icon =
      "faction_icon_" + (won ? std::to_string(Global::basePlayer->getFactionId()) : "pirates");
  ui->clip("factionicon")->add(Global::models->getDisplay(icon))->centrePivot();
  if (won) {
    if (Global::getSector()->getCurrent()->getPrimaryMaterial().empty())
      setText("infotext", Global::_ln("all_waves_cleared_nomaterials.text"));
    setText("amount", gainText(outpost_rules::kDefencePoints));
  } else {
    setText("wavecount", std::to_string(Global::basePlayer->part<PirateWaves>().waveId()));
  }
  Global::sounds->play(won ? "SFX_JINGLE1" : "SFX_AMBOS", SoundManager::MID_VOLUME);
  Global::engine->clock.after(whileOpen_, kEndingShown, [this] { finish(); });
}

/// The countdown to the way home pops up anew, if one runs.
void UIWaveDisplay::finish() {
  if (auto* const countdown = Global::gpuUI->existing<UIFightGroupMissionReturnJumpCountdown>())
    countdown->unblock();
  hide();
}

}  // namespace quennary
