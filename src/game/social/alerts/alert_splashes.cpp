#include "game/social/alerts/alert_splashes.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/social/alerts/alert_art.h"
#include "game/space/hud/status/player_status.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/toolkit/rotators.h"
#include "game/windows/toolkit/star_bursts.h"
#include "game/windows/toolkit/tweens.h"

namespace quennary {
namespace {

constexpr float kEmblemSlide = 150, kResultTextDrop = 40, kResultSunScale = 1.7f;
constexpr double kResultStay = 3.5;
constexpr int kBurstDelays[] = {0, 150, 350, 550, 650, 850, 950, 1050};

}  // namespace

AlertSplash::AlertSplash(const char* scriptName, const char* art, const char* atlas)
    : UIWindow({.name = scriptName,
                .art = art,
                .atlas = atlas,
                .closable = false,
                .modal = false,
                .animated = false}) {}

void AlertSplash::leave(double seconds, double delay, Curve ease, Point towards) {
  Tweens::to(whileOpen_, ui, {{"scale", 0}, {"alpha", 0}, {"x", towards.x}, {"y", towards.y}}, seconds, ease,
             delay, [this] {
               const std::function<void()> callback = std::exchange(callback_, nullptr);
               hide();
               if (callback) callback();
             });
}

UINewFactionAlert::UINewFactionAlert() : AlertSplash("alert-begin", "UI_ALERT_BEGIN4", "") {}

void UINewFactionAlert::show(int kind, std::function<void()> callback) {
  if (isOpen()) return;
  kind_ = kind;
  callback_ = std::move(callback);
  open();
}

void UINewFactionAlert::build() {
  setText("objective", alertText(kind_, ".text"));
  setText("title", alertText(kind_, "_started.title"));
  playAlertAnimation(whileOpen_, ui->get<Container>("glow"), "factionalert_lampshadow", [](FrameClip& glow) {
    glow.setScale(2);
    glow.alpha = 0.67f;
  });
  playAlertAnimation(whileOpen_, ui->get<Container>("animation"), "alertlamp_big");
  Global::engine->motion.after(whileOpen_, 0, [this] {
    Tweens::fromTo(whileOpen_, ui, {{"scale", 0.6}}, {{"scale", 1}}, 0.4, Ease::elasticOut);
  });
  Global::engine->motion.after(whileOpen_, 3, [this] { leave(0.4, 0, Ease::backIn); });
}

UIFactionAlertResult::UIFactionAlertResult()
    : AlertSplash("alert-result", "UI_ALERT_RESULT", "faction_alert_result_dynamic") {}

void UIFactionAlertResult::show(int kind, int winningFaction, std::function<void()> callback) {
  kind_ = kind;
  winner_ = winningFaction;
  callback_ = std::move(callback);
  open();
}

void UIFactionAlertResult::build() {
  const std::string stem =
      winner_ == 0 ? "factionalert.draw" : fmt::format("factionalert.won{}", winner_ == 1 ? 1 : 2);
  setText("objective", Global::_ln(stem + ".text"));
  setText("title", Global::_ln(stem + ".title"));
  playAlertAnimation(whileOpen_, ui->get<Container>("lamp"), "alertlamp_big",
                     [](FrameClip& lamp) { lamp.setScale(0.8f); });
  ui->part("shadow2")->alpha = 0;
  for (const auto& [part, from] :
       {std::pair{"factionicon1", -kEmblemSlide}, std::pair{"factionicon2", kEmblemSlide}}) {
    const DisplayObjectPtr emblem = ui->part(part);
    const float place = emblem->x;
    Tweens::fromTo(whileOpen_, emblem, {{"alpha", 0}, {"x", place + from}}, {{"alpha", 1}, {"x", place}}, 0.5,
                   Ease::quintOut);
  }
  ui->alpha = 0;
  Global::engine->motion.after(whileOpen_, 0, [this] {
    Tweens::fromTo(whileOpen_, ui, {{"scale", 0.6}}, {{"alpha", 1}, {"scale", 1}}, 0.4, Ease::elasticOut);
  });
  Global::engine->motion.after(whileOpen_, 1.5, [this] { showWinner(); });
}

void UIFactionAlertResult::showWinner() {
  if (winner_ == 0) return leave(0.5, 0, Ease::backIn);
  const auto winner = ui->clip(winner_ == 1 ? "factionicon1" : "factionicon2");
  const DisplayObjectPtr loser = ui->part(winner_ == 1 ? "factionicon2" : "factionicon1");
  Tweens::to(whileOpen_, winner, {{"x", (winner->x + loser->x) / 2}, {"scale", 1.6}}, 0.5, Ease::elasticOut,
             1);
  Tweens::to(whileOpen_, loser, {{"alpha", 0}}, 0.4, Ease::backIn, 0.6);
  Global::engine->motion.after(whileOpen_, 1.35, [this, winner] {
    Global::engine->motion.tween(whileOpen_, winner->part("image"), 0.4)
        .from(&DisplayObject::brightness, 2)
        .to(&DisplayObject::brightness, 1);
  });
  for (const char* part : {"versus", "lamp"})
    Tweens::to(whileOpen_, ui->part(part), {{"alpha", 0}}, 0.4, Ease::backIn, 0.4);
  for (const char* part : {"objective", "title", "shadow2"})
    Tweens::to(whileOpen_, ui->part(part), {{"y", ui->part(part)->y + kResultTextDrop}}, 0.4, nullptr, 0.8);
  Tweens::to(whileOpen_, ui->part("shadow2"), {{"alpha", 0.9}}, 0.4, nullptr, 0.8);
  Tweens::to(whileOpen_, ui->part("shadow"), {{"alpha", 0}}, 0.4, nullptr, 0.8);
  Global::engine->motion.after(whileOpen_, 1, [this] { showWinnerText(); });
  Global::engine->motion.after(whileOpen_, 1.2, [this] { burst(); });
}

void UIFactionAlertResult::showWinnerText() {
  ui->get<Container>("suncontainer")->add(make<SunRotator>(kWhite))->setScale(kResultSunScale);
  const bool own = winner_ == Global::basePlayer->getFactionId();
  const std::string stem = own ? "_yourfaction_won" : "_otherfaction_won";
  setText("objective", alertText(kind_, stem + ".text"));
  setText("title", alertText(kind_, stem + ".title"));
  const UIPlayerStatus* const status = Global::gpuUI->existing<UIPlayerStatus>();
  if (own && status)
    leave(0.5, kResultStay, Ease::linear, fromStage(status->getHeadContainer(1)->toStage({})));
  else
    leave(0.5, kResultStay, Ease::backIn);
}

void UIFactionAlertResult::burst() {
  const auto stars = ui->add(make<StarBurst2Gpu>());
  for (const int delay : kBurstDelays) {
    const bool third = delay == kBurstDelays[2];
    stars->explosion(float(Utils::rand(-300, 300)), float(Utils::rand(-300, third ? 200 : 300)),
                     Utils::rand(5, 8), 0, Utils::rand(third ? 3 : 5, 7), delay);
  }
}

}  // namespace quennary
