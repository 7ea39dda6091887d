#include "controls/control.h"

namespace quennary {

void Control::setSize(float width, float height) {
  if (asked_ == Point{width, height}) return;
  asked_ = {width, height};
  invalidate();
}

void Control::setWidth(float width) { setSize(scaleX != 0 ? width / std::abs(scaleX) : width, asked_.y); }
void Control::setHeight(float height) { setSize(asked_.x, scaleY != 0 ? height / std::abs(scaleY) : height); }

void Control::setLimits(Point least, Point most) {
  least_ = least;
  most_ = most;
  invalidate();
}

Point Control::wantedSize() {
  if (!measured_) {
    measured_ = true;
    const auto within = [](float size, float least, float most) {
      return std::max(least, most > 0 ? std::min(size, most) : size);
    };
    wanted_ = asked_;
    if (asked_.x <= 0 || asked_.y <= 0) {
      const Point needed = measure();
      if (asked_.x <= 0) wanted_.x = within(needed.x, least_.x, most_.x);
      if (asked_.y <= 0) wanted_.y = within(needed.y, least_.y, most_.y);
    }
  }
  return wanted_;
}

void Control::setEnabled(bool enabled) {
  enabled_ = enabled;
  invalidate();
}

void Control::invalidate() {
  if (arranging_) return;
  measured_ = false;
  if (valid_) {
    valid_ = false;
    unsettle();
  }
  changed();
}

void Control::validate() {
  if (!valid_) stretch(wantedSize());
}

void Control::stretch(Point size) {
  const bool other = !(size == size_);
  if (!other && valid_) return;
  valid_ = true;
  size_ = size;
  arranging_ = true;
  guarded("layout", [&] { arrange(); });
  arranging_ = false;
  if (other && listens("resized")) raise("resized");
}

void Control::stageChanged(Stage* stage) {
  Container::stageChanged(stage);
  if (stage && !valid_) unsettle();
}

void Control::childChanged() { invalidate(); }

Point layoutSize(DisplayObject& object) {
  if (auto* control = dynamic_cast<Control*>(&object)) {
    const Point size = control->wantedSize();
    return {size.x * std::abs(control->scaleX), size.y * std::abs(control->scaleY)};
  }
  return {object.width(), object.height()};
}

void layoutAt(DisplayObject& object, Point place) {
  if (auto* control = dynamic_cast<Control*>(&object)) control->validate();
  const Rect covered = object.matrix().around(object.localBounds());
  object.x += place.x - covered.x;
  object.y += place.y - covered.y;
}

void layoutAt(DisplayObject& object, const Rect& place) {
  if (auto* control = dynamic_cast<Control*>(&object)) {
    control->stretch({place.width / std::max(1e-6f, std::abs(object.scaleX)),
                      place.height / std::max(1e-6f, std::abs(object.scaleY))});
  } else {
    object.setWidth(place.width);
    object.setHeight(place.height);
  }
  layoutAt(object, Point{place.x, place.y});
}

}  // namespace quennary
