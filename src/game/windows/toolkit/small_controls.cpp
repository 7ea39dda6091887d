#include "game/windows/toolkit/small_controls.h"

#include "base/log.h"
#include "controls/press.h"
#include "game/core/utils.h"
#include "game/windows/toolkit/art.h"
#include "game/windows/toolkit/ui_utils.h"

namespace quennary {
namespace {

constexpr float kNarrowest = 100;

}  // namespace

ScrollImage::ScrollImage(TexturePtr texture) : Image(std::move(texture)) { setTiles(); }

void ScrollImage::scroll(double x, double y) {
  speedX_ = x * 60;
  speedY_ = y * 60;
  if (!scope_.empty()) return;
  onFrame(scope_, [this](double seconds) {
    // Whole tiles are left out, or the place would grow until it is no longer exact.
    x_ = std::fmod(x_ + speedX_ * seconds, double(texture()->width()));
    y_ = std::fmod(y_ + speedY_ * seconds, double(texture()->height()));
    setTileOffset(float(x_), float(y_));
  });
}

void ScrollImage::stop(bool reset) {
  scope_.reset();
  if (!reset) return;
  x_ = y_ = 0;
  setTileOffset(0, 0);
}

UICheckBox::UICheckBox(DisplayObjectPtr ticked, DisplayObjectPtr unticked, DisplayObjectPtr off, bool checked,
                       bool disabled)
    : ticked_(std::move(ticked)),
      unticked_(std::move(unticked)),
      off_(std::move(off)),
      checked_(checked),
      disabled_(disabled) {
  if (!ticked_ || !unticked_) {
    logError("toolkit", "UICheckBox params state is not ClipSprite");
    return;
  }
  for (const DisplayObjectPtr& state : {ticked_, unticked_}) onPress(scope_, *state, [this] { press(); });
  updateState();
}

void UICheckBox::press() {
  if (disabled_) return;
  checked_ = !checked_;
  select(checked_, disabled_);
  updateState();
}

void UICheckBox::setChecked(bool checked) {
  checked_ = checked;
  updateState();
}

void UICheckBox::setDisabled(bool disabled) {
  disabled_ = disabled;
  updateState();
}

void UICheckBox::updateState() {
  if (!ticked_ || !unticked_) return;
  ticked_->visible = checked_ && !disabled_;
  unticked_->visible = !checked_ && !disabled_;
  if (off_) off_->visible = disabled_;
}

ProgressBarSmall::ProgressBarSmall() : bar_(make<ProgressBar>()), label_(UIUtils::labelFactory()) {
  const auto fill = widgetImage("default_progress_bar");
  fill->setGrid({10, 0, 2, 0});
  bar_->setFill(fill, true);
  add(bar_);
  label_->setStyle(UIUtils::labelFormat(26, 0xFFFFFF, Align::centre));
  label_->setShadow(UIUtils::labelFilter());
  add(label_);
  setLimits({kNarrowest, 0}, {});
}

void ProgressBarSmall::setEndTime(double time) {
  endTime_ = time;
  updateBar();
}

void ProgressBarSmall::setValue(double now) {
  value_ = now;
  updateBar();
}

void ProgressBarSmall::updateBar() {
  const double remaining = std::max(0.0, endTime_ - value_), total = baseEndTime - startTime;
  const std::string left = Utils::timeToCountDown(remaining);
  if (left != label_->text()) label_->setText(left);
  bar_->setValue(total > 0 ? 1 - remaining / total : 1);  // what takes no time is done
}

Property ProgressBarSmall::property(std::string_view named) {
  if (named == "endTime") return {[this] { return endTime_; }, [this](double time) { setEndTime(time); }};
  if (named == "value") return {[this] { return value_; }, [this](double now) { setValue(now); }};
  return Control::property(named);
}

Point ProgressBarSmall::measure() { return layoutSize(*bar_); }

void ProgressBarSmall::arrange() {
  layoutAt(*bar_, Rect{0, 0, ownWidth(), ownHeight()});
  const Point size = layoutSize(*label_);
  layoutAt(*label_, Point{std::trunc(ownWidth() / 2) - std::trunc(size.x / 2),
                          std::trunc(ownHeight() / 2) - std::trunc(size.y / 2)});
}

CustomProgressBar::CustomProgressBar(int minimum, int maximum, int value, std::string_view background,
                                     std::string_view fill, std::string_view top) {
  setBackground(widgetImage(background));
  setFill(widgetImage(fill));
  if (!top.empty()) setTop(widgetImage(top));
  setRange(minimum, maximum);
  setValue(value);
}

}  // namespace quennary
