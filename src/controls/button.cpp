#include "controls/button.h"

namespace quennary {

Button::Button(std::string_view label)
    : label_(make<TextField>(0.f, 0.f, label)),
      press_(
          *this,
          [this](Press state) {
            if (enabled()) become(state);
          },
          [this] {
            if (enabled()) tapped();
          }) {
  style_.wrap = false;
  label_->setStyle(style_);
  label_->touchable = false;
  add(label_);
  setHandCursor(true);
}

void Button::setSkin(Press state, const DisplayObjectPtr& skin, bool selected) {
  skins_.set({state, selected}, skin);
  show();
}

void Button::setLabel(std::string_view label) {
  label_->setText(label);
  invalidate();
}

void Button::setLabelStyle(const TextStyle& style) {
  style_ = style;
  style_.wrap = false;
  label_->setStyle(style_);
  show();
}

void Button::setLabelColor(Press state, Rgb color, bool selected) {
  colors_.set({state, selected}, color);
  show();
}

void Button::setIcon(Press state, const DisplayObjectPtr& icon, float gap, bool selected) {
  gap_ = gap;
  icons_.set({state, selected}, icon);
  show();
}

void Button::trigger() { raise("triggered"); }

void Button::setEnabled(bool enabled) {
  if (this->enabled() == enabled) return;
  Control::setEnabled(enabled);
  press_.reset();
  setHandCursor(enabled);
  become(enabled ? Press::up : Press::disabled);
}

void Button::select(bool selected) {
  selected_ = selected;
  show();
}

void Button::become(Press state) {
  if (state_ == state) return;
  state_ = state;
  show();
}

void Button::show() {
  const PressState now{state_, selected_};
  bool other = skins_.show(*this, now);
  const DisplayObjectPtr* icon = icons_.find(now);
  if (icon && *icon != icon_) {
    replacePart(icon_, *icon);
    other = true;
  }
  const Rgb* color = colors_.find(now);
  label_->setColor(color ? *color : style_.color);
  if (other) invalidate();
}

Point Button::measure() {
  const bool labelled = !label_->text().empty();
  fitLabel(0);
  Point content{labelled ? label_->textWidth() : 0, labelled ? label_->textHeight() : 0};
  if (icon_ && !iconPlace_) {
    const Point icon = layoutSize(*icon_);
    content = {content.x + icon.x + (content.x > 0 ? gap_ : 0), std::max(content.y, icon.y)};
  }
  if (detail_) {
    const Point detail = layoutSize(*detail_);
    content = {std::max(content.x, detail.x), content.y + detail.y};
  }
  content = content + Point{padding_.left + padding_.right, padding_.top + padding_.bottom};
  const Point skin = skins_.shown() ? layoutSize(*skins_.shown()) : Point{};
  return {std::max(content.x, skin.x), std::max(content.y, skin.y)};
}

/// A label that is too long gets smaller rather than cut. A width of 0 sets no limit.
void Button::fitLabel(float room) {
  TextStyle style = style_;
  style.color = label_->style().color;
  label_->setSize(0, 0);
  label_->setStyle(style);
  const float wanted = label_->textWidth();
  if (room <= 0 || wanted <= room) return;
  style.size *= std::max(0.5f, room / wanted);
  label_->setStyle(style);
}

void Button::arrange() {
  if (skins_.shown()) layoutAt(*skins_.shown(), Rect{0, 0, ownWidth(), ownHeight()});
  const bool beside = icon_ && !iconPlace_;
  const Point icon = beside ? layoutSize(*icon_) : Point{};
  const float gap = beside && !label_->text().empty() ? gap_ : 0;
  const float room = ownWidth() - padding_.left - padding_.right;
  const auto aligned = [&](float width) {
    const float free = room - width;
    return padding_.left + (align_ == Align::left ? 0 : align_ == Align::centre ? free / 2 : free);
  };

  const Point detail = detail_ ? layoutSize(*detail_) : Point{};
  fitLabel(room - icon.x - gap);
  const float width = label_->width(), height = label_->height();
  const float middle = padding_.top + (ownHeight() - padding_.top - padding_.bottom - detail.y * 0.9f) / 2;
  float x = aligned(icon.x + gap + width);
  if (beside) layoutAt(*icon_, Point{x, middle - icon.y / 2});
  if (icon_ && iconPlace_)
    layoutAt(*icon_, Point{iconPlace_->x + (iconPlace_->x < 0 ? ownWidth() : 0), iconPlace_->y});
  x += icon.x + gap;
  label_->moveTo(x, middle - height / 2);
  if (detail_) layoutAt(*detail_, Point{aligned(detail.x), middle + height * 0.4f});
}

Point Button::touchMargin() const {
  const Point finger = fingerMargin({ownWidth(), ownHeight()});
  return {std::max(touchMargin_, finger.x), std::max(touchMargin_, finger.y)};
}

void Button::focusChanged(bool focused) {
  Control::focusChanged(focused);
  if (!focused) press_.dropKey();
}

bool Button::pressed(const KeyInput& key) { return press_.key(key, enabled()); }

void Button::draw(Renderer& renderer, const Look& parent) {
  Control::draw(renderer, state_ == Press::down ? shrunk(*this, pressedScale_, parent) : parent);
}

}  // namespace quennary
