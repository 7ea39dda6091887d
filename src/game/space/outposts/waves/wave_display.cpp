#include "game/space/outposts/waves/wave_display.h"

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/levels/reward_tiles.h"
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

constexpr Duration kWaveShown = 5s;
constexpr double kEndingShown = 6;
constexpr int kEndingRank = 35;
constexpr float kEndingEmblem = 250;
constexpr Point kAboveShip{0, -172};  // where banners stand

/// The way home is offered once the result has been seen.
void offerReturn() {
  if (auto* const countdown = Global::gpuUI->existing<UIFightGroupMissionReturnJumpCountdown>())
    countdown->unblock();
}

void announceEnding(const char* art, Honour honour, Rgb light,
                    std::function<void(Scope&, ClipSprite&)> fill) {
  make<PlainBanner>(
      Banner::Options{"waves", art, "wavedisplay_dynamic", kEndingShown, kEndingRank},
      [=](Scope& shown, const std::shared_ptr<ClipSprite>& ui) {
        showHonour(shown, *ui->clip("emblem/honour"), honour, kEndingEmblem);
        landEmblem(shown, ui->part("emblem"), *ui->clip("light"), light, 0.62f);
        fill(shown, *ui);
      },
      offerReturn)
      ->announce();
}

}  // namespace

UIWaveDisplay::UIWaveDisplay()
    : UIWindow({.name = "waves",
                .art = "UI_NEXT_WAVEDISPLAY_BIG",
                .atlas = "wavedisplay_dynamic",
                .modal = false,
                .offset = kAboveShip}) {
  Global::basePlayer->part<PirateWaves>().allCleared.connect(scope_, [this] { onAllWavesCleared(); });
  Global::dispatcher->addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] { hide(); });
}

void UIWaveDisplay::showAllWavesCleared() {
  announceEnding("UI_WAVES_CLEARED", Honour::victory, kVictoryLight, [](Scope& shown, ClipSprite& ui) {
    if (Global::getSector()->getCurrent()->getPrimaryMaterial().empty())
      ui.text("words/infotext")->setText(Global::_ln("all_waves_cleared_nomaterials.text"));
    showRewardLine(shown, *ui.clip("words/gains"), {{RewardItem::Kind::dp, outpost_rules::kDefencePoints}},
                   0.6);
    Global::sounds->play("SFX_JINGLE1", SoundManager::MID_VOLUME);
  });
}

void UIWaveDisplay::showPiratesWon() {
  announceEnding("UI_PIRATES_WON", Honour::defeat, kDefeatLight, [](Scope& /*shown*/, ClipSprite& ui) {
    ui.text("words/wavecount")->setText(std::to_string(Global::basePlayer->part<PirateWaves>().waveId()));
    Global::sounds->play("SFX_AMBOS", SoundManager::MID_VOLUME);
  });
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
  button("trigger", [this] { hide(); });
  const PirateWaves& waves = Global::basePlayer->part<PirateWaves>();
  showWaveFacts(whileOpen_, ui->clip("newwave"));
  const auto left = std::chrono::milliseconds(int64_t(waves.timeLeft()));
  Global::engine->clock.after(whileOpen_, left > 0s ? std::min<Duration>(left, kWaveShown) : kWaveShown,
                              [this] { hide(); });
}

}  // namespace quennary
