/*
 * Shows a ship's shield as a bar, a number and a line of state, and follows a running recharge or
 * restore. look picks the process and estimates the present value, show writes it to the widgets,
 * and a timer calls look again each second while a process runs.
 */
#include "game/station/hangar/shield_state.h"

#include <cmath>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/repairs.h"

namespace quennary {
namespace {

constexpr float kWidth = 330, kHeight = 52, kBar = 208;

// Turns a finished process into an empty one, so that callers need only one test.
ShieldProcess running(const ShieldProcess& process) {
  return process && !process.isComplete() ? process : ShieldProcess();
}

/// How far it has come from one value to another. Speed-ups bring the end nearer without counting as time
/// that has passed.
int between(int from, int to, const ShieldProcess& process) {
  // Each speed-up doubles the span back. From 100 to 500 with a span of 50 and one speed-up, the
  // duration is 100; with 25 remaining the value is 500 - 400 / 100 * 25 = 400.
  const double duration =
      double(process.getEndTime() - process.getStartTime()) * std::exp2(process.getTurboTimes());
  return duration > 0 ? int(to - (to - from) / duration * process.getRemainingTime()) : to;
}

}  // namespace

ShieldState::ShieldState(const ShipObject& ship) : ship_(ship) {
  touchable = false;
  const auto text = [this](float x, float y, float width, Align align, Rgb color) {
    TextStyle style = theme::text(18, color, align);
    style.shrink = true;
    const auto made = add(theme::label("", style, width));
    made->setSize(width, 24);
    made->moveTo(x, y);
    return made;
  };
  text(0, 0, kWidth - kBar - 8, Align::left, theme::kQuiet)
      ->setText(Global::_ln("station.shieldbar_label.text"));
  bar_ = add(theme::progressBar(theme::kSuccess));
  bar_->setSize(kBar, 16);
  bar_->moveTo(kWidth - kBar, 5);
  state_ = text(0, 26, kWidth - 130, Align::left, theme::kQuiet);
  value_ = text(kWidth - 126, 26, 126, Align::right, theme::kText);
  // Comes last, since it writes to all the widgets made above.
  look();
}

Point ShieldState::measure() { return {kWidth, kHeight}; }

void ShieldState::look() {
  // Drops a timer still pending, or each outside call would start another chain of updates.
  scope_.reset();
  const int shield = ship_.shield(), most = ship_.maxshield(), full = ship_.fullMaxShield();
  const auto& repairs = Global::basePlayer->part<RepairController>();
  const ShieldProcess recharge = running(repairs.getShipRechargeProcess(ship_.getId())),
                      restore = running(repairs.getShipRestoreProcess(ship_.getId()));
  // No timer is set here, so a process that starts later shows only after look is called again.
  if (!recharge && !restore)
    return show(shield, full, shield >= full ? "ship_full_recharge_restore.text" : "");
  // A recharge leads from the shield to its present maximum, a restore from that maximum to the
  // full one. If both run, the recharge is shown.
  if (recharge)
    show(between(shield, most, recharge), most, "shield_recharging.label", recharge.getRemainingTime());
  else
    show(between(most, full, restore), full, "shield_restoring.label", restore.getRemainingTime());
  Global::engine->clock.after(scope_, 1s, [this] { look(); });
}

void ShieldState::show(int value, int most, std::string_view state, double timeLeft) {
  // The range ends at the full shield even when most is lower, so a reduced maximum shows as such.
  // The 1 keeps the range from being empty.
  bar_->setRange(0, std::max(ship_.fullMaxShield(), 1));
  bar_->setPlanned(most);
  bar_->setValue(value);
  value_->setText(Utils::numberFormat(value) + "/" + Utils::numberFormat(most));
  std::string words = state.empty() ? "" : Global::_ln(state);
  if (timeLeft > 0) words += " " + Utils::timeToCountDown(timeLeft);
  state_->setText(words);
}

}  // namespace quennary
