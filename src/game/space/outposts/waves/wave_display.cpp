#include "game/space/outposts/waves/wave_display.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/groups/hud/jump_countdowns.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/outposts/waves/pirate_waves.h"
#include "game/space/outposts/waves/wave_timer.h"
#include "game/space/ships/player.h"
#include "game/space/travel/training_sector_alert.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/toolkit/rotators.h"
#include "rules/outposts.h"

namespace quennary {
namespace {

constexpr Duration kWaveShown = 5s, kEndingShown = 6s;
constexpr float kFigureScale = 0.6f;
constexpr Point kBelowSectorAlert{0, 116};

}  // namespace

UIWaveDisplay::UIWaveDisplay()
    : UIWindow({.name = "waves",
                .art = "UI_NEXT_WAVEDISPLAY_BIG",
                .atlas = "wavedisplay_dynamic",
                .modal = false,
                .offset = kBelowSectorAlert}) {
  Global::basePlayer->part<PirateWaves>().allCleared.connect(scope_, [this] { onAllWavesCleared(); });
  Global::dispatcher->addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] { hide(); });
}

void UIWaveDisplay::show(Panel panel) {
  panel_ = panel;
  open();
}

void UIWaveDisplay::showPiratesWon() {
  if (Global::getSector()->getCurrent()->hasPirateOutpost()) show(Panel::piratesWon);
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
  setVisible("newwave", panel_ == Panel::nextWave);
  setVisible("allwavescleared", panel_ == Panel::allWavesCleared);
  setVisible("pirateswon", panel_ == Panel::piratesWon);
  button("trigger", [this] { finish(); });
  Engine& engine = *Global::engine;
  const PirateWaves& waves = Global::basePlayer->part<PirateWaves>();
  if (panel_ == Panel::nextWave) {
    showWaveFacts(whileOpen_, ui->clip("newwave"));
    const auto left = std::chrono::milliseconds(int64_t(waves.timeLeft()));
    engine.clock.after(whileOpen_, left > 0s ? std::min<Duration>(left, kWaveShown) : kWaveShown,
                       [this] { hide(); });
  } else if (panel_ == Panel::allWavesCleared) {
    const std::string faction = std::to_string(Global::basePlayer->getFactionId());
    ui->get<Container>("allwavescleared/rays")->add(make<SunRotator>(theme::kGold));
    showEnding(*ui->clip("allwavescleared"), "faction_icon_" + faction, faction == "1" ? "char_r" : "char_g");
    setText("allwavescleared/amount", "+" + std::to_string(outpost_rules::kDefencePoints));
    engine.clock.after(whileOpen_, kEndingShown, [this] { finish(); });
  } else {
    showEnding(*ui->clip("pirateswon"), "faction_icon_pirates", "char_p");
    setText("pirateswon/wavecount", std::to_string(waves.waveId()));
    engine.clock.after(whileOpen_, kEndingShown, [this] { hide(); });
  }
  engine.motion.tween(whileOpen_, ui).from("scale", 0.8).to("scale", 1).ease(Ease::elasticOut);
}

Rect UIWaveDisplay::contentArea() {
  const DisplayObjectPtr trigger = ui->part("trigger");
  return {-trigger->width() / 2, -trigger->height() / 2, trigger->width(), trigger->height()};
}

void UIWaveDisplay::showEnding(const ClipSprite& panel, const std::string& emblem,
                               const std::string& figure) {
  panel.get<Container>("factionicon")->add(Global::models->getDisplay(emblem))->centrePivot();
  panel.get<Container>("charcontainer")
      ->add(make<LoaderImage>("people", figure, true))
      ->setScale(kFigureScale);
}

void UIWaveDisplay::finish() {
  if (auto* const countdown = Global::gpuUI->existing<UIFightGroupMissionReturnJumpCountdown>())
    countdown->unblock();
  hide();
}

}  // namespace quennary
