#include "game/station/frame/widgets/countdown_row.h"

#include <cmath>

#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/toolkit/sounded_button.h"
#include "rules/speed_ups.h"

namespace quennary {
namespace {

constexpr Point kSpeedUpSize{150, 64};
constexpr float kGap = 10, kBarBlock = 48, kTimeWidth = 112;
constexpr double kGlideRate = 10;  // leaves too little of the distance to be seen when the glide ends

}  // namespace

CountdownRow::CountdownRow(float width, bool stacked) {
  const float barWidth = stacked ? width : width - kSpeedUpSize.x - kGap;
  const float top = stacked ? 0 : 4;
  setSize(width, stacked ? kBarBlock + kGap + kSpeedUpSize.y : kSpeedUpSize.y);
  title_ =
      add(fittedLabel("", barWidth - kTimeWidth, theme::text(20, theme::kQuiet)), {.left = 0, .top = top});
  TextStyle digits = amountStyle(20, theme::kText, Align::right);
  digits.evenDigits = true;
  time_ = add(fittedLabel("", kTimeWidth, digits), {.left = barWidth - kTimeWidth, .top = top});
  time_->name = "time";
  bar_ = add(theme::progressBar(), {.left = 0, .top = top + kBarBlock - 16});
  bar_->setRange(0, 1);
  bar_->setSize(barWidth, 16);

  button_ = make<SoundedButton>(Global::_ln("station.speedup_button_label.text"));
  theme::dress(*button_, theme::Role::costly);
  button_->name = "speedup";
  button_->setSize(stacked ? width : kSpeedUpSize.x, kSpeedUpSize.y);
  add(button_, {.right = 0, .bottom = 0});
  onFrame(scope_, [this](double seconds) { update(seconds); });
}

void CountdownRow::show(const TimedProcess& process, std::string_view title) {
  if (!process.getData().same(process_.getData())) shownEnd_ = double(process.getEndTime());
  process_ = process;
  running_ = process && !process.isComplete();
  title_->setText(title);
  button_->setDetail(theme::price(Utils::numberFormat(process.getTurboPrice())));
  update(0);
}

void CountdownRow::update(double seconds) {
  shownEnd_ +=
      (double(process_.getEndTime()) - shownEnd_) * (1 - std::exp(-kGlideRate * seconds / glideSeconds_));
  const double left = std::max(shownEnd_ - Global::server->getServerTime(), 0.);
  const double length = double(process_.getBaseEndTime() - process_.getStartTime());
  bar_->setValue(length > 0 ? std::clamp(1 - left / length, 0., 1.) : 1);
  if (const auto whole = int64_t(std::ceil(left / 1000)); std::exchange(shownSeconds_, whole) != whole)
    time_->setText(Utils::timeToCountDown(double(whole) * 1000));
  const bool complete = process_.isComplete();
  button_->visible = !complete && process_.getTurboPrice() > 0 && process_.getTurboTimes() < kFinalSpeedUp;
  if (complete && std::exchange(running_, false)) finished();
}

std::string CountdownRow::speedUpKey(const TimedProcess& process, std::string_view stem) {
  constexpr const char* kSavings[kFinalSpeedUp] = {"50_", "75_", "100_"};
  const int times = process.getTurboTimes();
  return times >= 0 && times < kFinalSpeedUp ? kSavings[times] + std::string(stem) : "";
}

}  // namespace quennary
