#include "game/social/pvp/start_countdown.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/windows/toolkit/tweens.h"

namespace quennary {

PVPCountDownStartPopup::PVPCountDownStartPopup(int time, std::function<void()> callBack)
    : time_(time), callBack_(std::move(callBack)) {
  options.name = "match-countdown";
  options.art = "UI_PVP_COUNTDOWN";
  options.atlas = "pvp_quickmatch_dynamic";
  options.frame = Frame::none;
  options.closable = false;
  options.blackout = 0.55f;
}

void PVPCountDownStartPopup::initPopup() {
  for (const char* part : {"number0", "number1"}) ui->part(part)->alpha = 0;
  Tweens::fromTo(whileOpen_, ui->part("title"), {{"alpha", 0}, {"scale", 0.3}}, {{"alpha", 1}, {"scale", 1}},
                 1, Ease::quadIn, 0, [this] { nextStep(); });
}

void PVPCountDownStartPopup::nextStep() {
  if (--time_ < 1) {
    const std::function<void()> callBack = std::move(callBack_);
    hide();
    if (callBack) callBack();
    return;
  }
  // Two fields take turns, because a number still fades while the next one grows.
  const auto number = ui->clip(fmt::format("number{}", time_ % 2));
  number->text("label")->setText(std::to_string(time_));
  Tweens::fromTo(whileOpen_, number, {{"alpha", 0}, {"scale", 0.3}}, {{"alpha", 1}, {"scale", 1}}, 0.8,
                 Ease::quadIn, 0, [this, number] {
                   Tweens::to(whileOpen_, number, {{"alpha", 0}, {"scale", 1.5}}, 0.2);
                   nextStep();
                 });
}

}  // namespace quennary
