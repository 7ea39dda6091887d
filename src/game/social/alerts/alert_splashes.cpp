#include "game/social/alerts/alert_splashes.h"

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/alerts/alert_art.h"
#include "game/space/hud/status/player_status.h"
#include "game/windows/banners/honours.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/factions.h"

namespace quennary {
namespace {

constexpr float kAlertEmblem = 230, kEmblemSlide = 150;
constexpr double kLoserAlpha = 0.4;
constexpr double kEmblemsMeet = 0.5, kUntilWinner = 2.5, kWinnerStays = 3.5, kDrawStays = 1.5;

}  // namespace

UINewFactionAlert::UINewFactionAlert(int kind)
    : Banner({.name = "alert-begin", .art = "UI_ALERT_BEGIN4", .stays = 3.2}), kind_(kind) {}

void UINewFactionAlert::build() {
  setText("words/objective", alertText(kind_, ".text"));
  setText("words/title", alertText(kind_, "_started.title"));
  playAlertAnimation(shown_, ui->get<Container>("glow"), "factionalert_lampshadow", [](FrameClip& glow) {
    glow.setScale(2);
    glow.alpha = 0.67f;
  });
  playAlertAnimation(shown_, ui->get<Container>("animation"), "alertlamp_big");
}

UIFactionAlertResult::UIFactionAlertResult(int kind, int winningFaction, std::function<void()> done)
    : Banner({.name = kName,
              .art = "UI_ALERT_RESULT",
              .atlas = "faction_alert_result_dynamic",
              .stays = winningFaction == 0 ? kDrawStays : kUntilWinner + kWinnerStays}),
      kind_(kind),
      winner_(winningFaction),
      done_(std::move(done)) {}

bool UIFactionAlertResult::isOwnVictory() const {
  return winner_ != 0 && winner_ == Global::basePlayer->getFactionId();
}

void UIFactionAlertResult::build() {
  for (const int faction : {1, 2}) {
    const auto emblem = ui->clip(fmt::format("factionicon{}", faction));
    showHonour(shown_, *emblem, Honour::victory, kAlertEmblem, faction);
    FrameClock& motion = Global::engine->motion;
    const bool lost = winner_ != 0 && faction != winner_;
    motion.tween(shown_, emblem, kEmblemsMeet).from("alpha", 0).to("alpha", lost ? kLoserAlpha : 1);
    motion.tween(shown_, emblem, kEmblemsMeet)
        .from("x", emblem->x + (faction == 1 ? -kEmblemSlide : kEmblemSlide))
        .ease(Ease::quintOut);
  }
  const std::string outcome = winner_ == 0 ? "draw" : fmt::format("won{}", winner_);
  setText("words/objective", Global::_ln(fmt::format("factionalert.{}.text", outcome)));
  setText("words/title", Global::_ln(fmt::format("factionalert.{}.title", outcome)));
  if (winner_ != 0) Global::engine->motion.after(shown_, kUntilWinner, [this] { showWinner(); });
}

void UIFactionAlertResult::showWinner() {
  const int loser = faction::enemyOf(winner_);
  const auto won = ui->clip(fmt::format("factionicon{}", winner_)),
             lost = ui->clip(fmt::format("factionicon{}", loser));
  showHonour(shown_, *lost, Honour::defeat, kAlertEmblem * 0.8f, loser);
  Global::engine->motion.tween(shown_, lost, 0.5).to("alpha", 0.75).to("y", lost->y + 10);
  landEmblem(shown_, won, *ui->clip(fmt::format("light{}", winner_)), kVictoryLight, 0.62f);
  const std::string stem = isOwnVictory() ? "_yourfaction_won" : "_otherfaction_won";
  setText("words/objective", alertText(kind_, stem + ".text"));
  setText("words/title", alertText(kind_, stem + ".title"));
  double delay = 0.2;
  for (const DisplayObjectPtr& line : ui->clip("words")->children()) slideIn(shown_, line, delay += 0.06);
  Global::sounds->play(isOwnVictory() ? "SFX_JINGLE1" : "SFX_AMBOS", SoundManager::MID_VOLUME);
}

void UIFactionAlertResult::leave() {
  const UIPlayerStatus* const status = Global::gpuUI->existing<UIPlayerStatus>();
  Tween tween = Global::engine->motion.tween(shown_, ui, 0.5);
  tween.to("alpha", 0);
  if (isOwnVictory() && status) {
    const Point head = fromStage(status->getHeadContainer(1)->toStage({}));
    tween.to("x", head.x).to("y", head.y).to("scale", 0);
  }
  tween.then([this] {
    const auto done = done_;
    end();
    if (done) done();
  });
}

}  // namespace quennary
