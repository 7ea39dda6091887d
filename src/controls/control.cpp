#include "controls/control.h"

#include "display/shape.h"
#include "display/stage.h"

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

Point Control::wantedSize(float room) {
  if (room != room_) {
    room_ = room;
    if (asked_.x <= 0) measured_ = false;
  }
  if (!measured_) {
    measured_ = true;
    const auto within = [](float size, float least, float most) {
      return std::max(least, most > 0 ? std::min(size, most) : size);
    };
    wanted_ = asked_;
    if (!sizeAsked()) {
      Point needed;
      const bool before = std::exchange(busy_, true);
      guarded("layout", [&] { needed = measure(); });
      busy_ = before;
      if (asked_.x <= 0) wanted_.x = within(needed.x, least_.x, most_.x);
      if (asked_.y <= 0) wanted_.y = within(needed.y, least_.y, most_.y);
    }
  }
  return wanted_;
}

void Control::setEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  if (!enabled && focused_)
    if (Stage* here = stage()) here->setFocus(nullptr);
  invalidate();
}

void Control::onNotice(Scope& scope, Name notice, std::function<void()> function) {
  on(scope, notice, [function = std::move(function)](Event&) { function(); });
}

void Control::invalidate() {
  if (busy_) return;
  measured_ = false;
  resizes_ = true;
  rearrange();
  changed();
}

void Control::rearrange() {
  if (busy_ || !valid_) return;
  valid_ = false;
  unsettle();
}

void Control::reconsider() {
  if (busy_) return;
  const Point before = wanted_;
  const bool known = std::exchange(measured_, false);
  if (known && wantedSize(room_) == before)
    rearrange();
  else
    invalidate();
}

void Control::replacePart(DisplayObjectPtr& part, const DisplayObjectPtr& by, size_t place) {
  if (part) part->removeFromParent();
  part = by;
  if (!by) return;
  by->touchable = false;
  insert(by, place);
}

void Control::validate() {
  if (!valid_) stretch(resizes_ ? wantedSize(room_) : size_);
}

void Control::stretch(Point size) {
  const bool other = !(size == size_);
  if (!other && valid_) return;
  valid_ = true;
  resizes_ = false;
  size_ = size;
  const bool before = std::exchange(busy_, true);
  guarded("layout", [&] { arrange(); });
  busy_ = before;
  if (other && listens("resized")) raise("resized");
}

void Control::stageChanged(Stage* stage) {
  Container::stageChanged(stage);
  if (stage && !valid_) unsettle();
}

Rect Control::localBounds() const {
  // The layout is a cache, so bringing it up to date does not count as a change.
  if (!valid_ && !busy_) const_cast<Control*>(this)->validate();
  return {0, 0, size_.x, size_.y};
}

bool Control::covers(Point local) const {
  const Point margin = touchMargin();
  return Rect{-margin.x, -margin.y, size_.x + 2 * margin.x, size_.y + 2 * margin.y}.contains(local);
}

DisplayObject* Control::hitAnywhere(Point local) {
  return visible && touchable && !masked(local) && covers(local) ? this : nullptr;
}

void Control::childChanged() { invalidate(); }

void Control::draw(Renderer& renderer, const Look& parent) {
  Container::draw(renderer, parent);
  if (focused_) drawFocusRing(renderer, *this, focusArea(), lookIn(parent));
}

void drawFocusRing(Renderer& renderer, const DisplayObject& object, const Rect& around, Look look) {
  const Stage* here = object.stage();
  if (!here || !here->usesKeys()) return;
  // Light between dark lines, so that it is seen on any ground.
  static const auto ring = make<Shape>();
  const Rect area = around.grown(4);
  const Corners corners = Corners::cut(0, 0, std::min(14.f, area.height / 3), 0);
  ring->clear().noFill();
  ring->outline(5, 0x050A12, 0.75f).rect(area.grown(1), corners);
  ring->outline(2.5f, 0xD8F2FF).rect(area, corners);
  look.packed = look.color();
  ring->draw(renderer, look);
}

Point layoutSize(DisplayObject& object, float room) {
  const float scale = std::max(1e-6f, std::abs(object.scaleX));
  if (auto* control = dynamic_cast<Control*>(&object)) {
    const Point size = control->wantedSize(room / scale);
    return {size.x * scale, size.y * std::abs(control->scaleY)};
  }
  if (room > 0) object.setWidth(room);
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
    // What has this size already goes on having it by itself: texts grow with what they say.
    const auto other = [](float a, float b) { return std::abs(a - b) > 0.01f; };
    if (other(object.width(), place.width)) object.setWidth(place.width);
    if (other(object.height(), place.height)) object.setHeight(place.height);
  }
  layoutAt(object, Point{place.x, place.y});
}

}  // namespace quennary
