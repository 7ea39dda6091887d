/*
 * Shows a running process and counts it down. show() stores the process and refreshes at once;
 * after that a frame handler calls update(), which moves the displayed end towards the real one
 * and derives the text and the bar from it. Completion and the button's visibility are read from
 * the process itself, not from the gliding end.
 */
#include "game/station/frame/widgets/countdown_row.h"

#include <algorithm>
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
constexpr double kGlideRate = 10;  // of the distance to a new end, each second

}  // namespace

// Closes a share of the gap that depends only on the time passed, so the frame rate doesn't
// matter. After one second e^-10 of the gap is left: a jump of 60000 ms has shrunk to about 3 ms.
// Zero seconds leave the end where it is.
bool GlidingTime::advance(const TimedProcess& process, double seconds) {
  end += (double(process.getEndTime()) - end) * (1 - std::exp(-kGlideRate * seconds));
  // Rounded up, so 1 ms left still reads as one second, and zero appears only once the displayed
  // end is reached.
  const auto left = int64_t(std::ceil(std::max(end - Global::server->getServerTime(), 0.) / 1000));
  // The initial -1 differs from any time left, so the first call reports a new text.
  return std::exchange(secondsLeft, left) != left;
}

std::string GlidingTime::text() const { return Utils::timeToCountDown(double(secondsLeft) * 1000); }

CountdownRow::CountdownRow(float width, bool stacked) {
  // Beside the button the bar gives up 160 units, the button's 150 and the gap of 10. Stacked, it
  // keeps the full width and the row grows to 48 + 10 + 64 = 122 high.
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
  // Must be compared before process_ is overwritten. Another record jumps straight to its end; the
  // same record keeps the old end and glides.
  if (!process.getData().same(process_.getData())) shown_.end = double(process.getEndTime());
  process_ = process;
  // A process that is already complete when shown never counts as running, so it doesn't raise
  // finished.
  running_ = process && !process.isComplete();
  title_->setText(title);
  button_->setDetail(theme::price(Utils::numberFormat(process.getTurboPrice())));
  update(0);
}

void CountdownRow::update(double seconds) {
  // With glideSeconds_ at 2, each frame counts for half its time and the glide takes twice as
  // long. Zero would divide by zero.
  if (shown_.advance(process_, seconds / glideSeconds_)) time_->setText(shown_.text());
  bar_->setValue(process_.getProgress(shown_.end));
  const bool complete = process_.isComplete();
  button_->visible = !complete && process_.getTurboPrice() > 0 && process_.getTurboTimes() < kFinalSpeedUp;
  // running_ is cleared before the signal goes out, so it is raised once for each show(), even if
  // a listener calls back into the row.
  if (complete && std::exchange(running_, false)) finished();
}

std::string CountdownRow::speedUpKey(const TimedProcess& process, std::string_view stem) {
  constexpr const char* kSavings[kFinalSpeedUp] = {"50_", "75_", "100_"};
  const int times = process.getTurboTimes();
  return times >= 0 && times < kFinalSpeedUp ? kSavings[times] + std::string(stem) : "";
}

}  // namespace quennary
