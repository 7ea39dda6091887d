/*
 * Changes a number by two buttons, by arrow keys or by what is typed into a field. Button taps and
 * keys go through go(), and so do the repeats that passTime() counts out frame by frame while a
 * button is down. Typed text goes straight to setValue(). valueChanged() brings buttons and text
 * in line with the number; setButtons() and setEnabled() call it themselves, as they upset both.
 */
#include "controls/stepper.h"

#include <fmt/format.h>

#include <cmath>
#include <cstdlib>

#include "display/stage.h"

namespace quennary {
namespace {

constexpr double kBegin = 0.4, kSlow = 0.12, kQuick = 0.03;  // seconds: before it repeats, and between

}  // namespace

Stepper::Stepper() {
  setRange(0, 100, 1);
  onFrame(scope_, [this](double seconds) { passTime(seconds); });
}

void Stepper::setButtons(const std::shared_ptr<Button>& less, const std::shared_ptr<Button>& more) {
  if (less_) remove(*less_);
  if (more_) remove(*more_);
  less_ = less;
  more_ = more;
  if (less) hold(less, -1, 0);
  if (more) hold(more, 1, SIZE_MAX);
  valueChanged();
}

void Stepper::hold(const std::shared_ptr<Button>& button, int way, size_t place) {
  insert(button, place);
  button->onTriggered(scope_, [this, way] {
    // A release after the first repeat is no tap: held_ has reached kBegin by then, so no extra
    // step is added.
    if (held_ < kBegin) go(way);
  });
}

void Stepper::setField(const std::shared_ptr<TextBox>& field, bool writable) {
  if (field_) remove(*field_);
  // Drops the listeners on the former field, since take reads field_, which is another one from
  // here on.
  fieldScope_.reset();
  field_ = field;
  if (!field) return;
  insert(field, less_ ? 1 : 0);  // in between for the tab key, too
  field->setReadOnly(!writable);
  const auto take = [this](Event&) {
    const std::string text = field_->text();
    char* end = nullptr;
    const double value = std::strtod(text.c_str(), &end);
    // A number at the start is enough: "12 kg" gives 12. Text without one leaves the value alone,
    // and write() puts the old number back.
    if (end != text.c_str()) setValue(value);
    write();
  };
  field->on(fieldScope_, "entered", take);
  field->on(fieldScope_, "focusOut", take);
  write();
}

void Stepper::setFormat(std::function<std::string(double)> format) {
  format_ = std::move(format);
  write();
}

void Stepper::setEnabled(bool enabled) {
  Control::setEnabled(enabled);
  if (field_) field_->setEnabled(enabled);
  valueChanged();
}

void Stepper::go(int way) { setValue(value() + way * (step() > 0 ? step() : 1)); }

void Stepper::passTime(double seconds) {
  const int way = more_ && more_->state() == Press::down   ? 1
                  : less_ && less_->state() == Press::down ? -1
                                                           : 0;
  if (way != way_ || way == 0) {
    // The release is told before this frame's time passes, so the button still knows how long it was held.
    way_ = way;
    held_ = 0;
    next_ = kBegin;
    return;
  }
  held_ += seconds;
  // One long frame may hold several repeats, and the loop makes up for them.
  while (held_ >= next_) {
    go(way);
    // The pause shrinks from 0.12 s after the first repeat by 0.05 s for each second that follows,
    // down to 0.03 s once next_ has reached 2.2.
    next_ += std::max(kQuick, kSlow - (next_ - kBegin) * 0.05);
  }
}

bool Stepper::pressed(const KeyInput& key) {
  const int way = key.key == Key::up || key.key == Key::right    ? 1
                  : key.key == Key::down || key.key == Key::left ? -1
                                                                 : 0;
  if (!way) return false;
  if (key.down && enabled()) go(way);
  return true;
}

void Stepper::valueChanged() {
  const bool less = enabled() && value() > least(), more = enabled() && value() < most();
  // At an end, the keyboard goes on with the other button.
  if (Stage* here = stage(); here && less_ && more_) {
    if (less_->focused() && !less && more) here->setFocus(more_);
    if (more_->focused() && !more && less) here->setFocus(less_);
  }
  if (less_) less_->setEnabled(less);
  if (more_) more_->setEnabled(more);
  write();
}

void Stepper::write() {
  if (!field_) return;
  // {:g} keeps six digits and would turn 2500000 into 2.5e+06, so whole numbers are written as
  // integers; the bound keeps the cast within int64_t.
  const bool whole = value() == std::trunc(value()) && std::abs(value()) < 1e15;
  field_->setText(format_ ? format_(value())
                  : whole ? fmt::format("{}", int64_t(value()))
                          : fmt::format("{:g}", value()));
}

Point Stepper::measure() {
  Point size;
  for (const std::shared_ptr<Control>& part :
       {std::shared_ptr<Control>(less_), std::shared_ptr<Control>(field_), std::shared_ptr<Control>(more_)}) {
    if (!part) continue;
    const Point its = layoutSize(*part);
    // Gaps count only between parts that are there: 40, 80 and 40 with a gap of 6 make 172.
    size = {size.x + its.x + (size.x > 0 ? gap_ : 0), std::max(size.y, its.y)};
  }
  return size;
}

void Stepper::arrange() {
  const Point less = less_ ? layoutSize(*less_) : Point{}, more = more_ ? layoutSize(*more_) : Point{};
  const float left = less_ ? less.x + gap_ : 0, right = more_ ? more.x + gap_ : 0;
  if (less_) layoutAt(*less_, Point{0, (ownHeight() - less.y) / 2});
  if (more_) layoutAt(*more_, Point{ownWidth() - more.x, (ownHeight() - more.y) / 2});
  if (!field_) return;
  const float height = layoutSize(*field_).y;
  layoutAt(*field_, Rect{left, (ownHeight() - height) / 2, std::max(0.f, ownWidth() - left - right), height});
}

}  // namespace quennary
