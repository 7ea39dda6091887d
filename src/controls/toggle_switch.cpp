#include "controls/toggle_switch.h"

#include "controls/press.h"
#include "display/image.h"
#include "display/motion.h"
#include "display/stage.h"

namespace quennary {
namespace {

constexpr double kSlide = 0.14;

}  // namespace

ToggleSwitch::ToggleSwitch() {
  for (Side& side : sides_) {
    side.all = add(make<Container>());
    side.all->touchable = false;
    side.window = make<Quad>(0.f, 0.f);
    side.all->setMask(side.window);
    side.label = side.all->add(make<TextField>(0.f, 0.f));
  }
  setHandCursor(true);
  onTouch(scope_, [this](TouchEvent& event) { hear(event); });
}

void ToggleSwitch::setTracks(const DisplayObjectPtr& on, const DisplayObjectPtr& off) {
  for (const bool which : {false, true}) {
    Side& side = sides_[which];
    if (side.track) side.track->removeFromParent();
    side.track = which ? on : off;
    side.all->insert(side.track, 0);
  }
}

void ToggleSwitch::setThumb(const DisplayObjectPtr& thumb, float inset, const DisplayObjectPtr& pushed) {
  inset_ = inset;
  thumbs_[false] = thumb;
  thumbs_[true] = pushed ? pushed : thumb;
  push(false);
}

void ToggleSwitch::push(bool pushed) {
  const DisplayObjectPtr& thumb = thumbs_[pushed];
  if (!thumb || thumb == thumb_) return;
  if (thumb_) thumb_->removeFromParent();
  thumb_ = thumb;
  add(thumb)->touchable = false;
}

void ToggleSwitch::setLabels(std::string_view on, std::string_view off) {
  sides_[true].label->setText(on);
  sides_[false].label->setText(off);
}

void ToggleSwitch::setLabelStyles(const TextStyle& on, const TextStyle& off) {
  for (const bool which : {false, true}) {
    TextStyle style = which ? on : off;
    style.wrap = false;
    sides_[which].label->setStyle(style);
  }
}

void ToggleSwitch::setOn(bool on) {
  const bool other = on != on_;
  on_ = on;
  motion_.reset();
  if (Stage* here = stage())
    here->motion().tween(motion_, kSlide).change(place_, on, [this](double place) { slide(float(place)); });
  else
    slide(on);
  if (other) raise("changed");
}

void ToggleSwitch::setEnabled(bool enabled) {
  Control::setEnabled(enabled);
  setHandCursor(enabled);
  alpha = enabled ? 1 : 0.45f;
  touch_ = -1;
}

float ToggleSwitch::way() const {
  return thumb_ ? std::max(1.f, ownWidth() - 2 * inset_ - thumb_->width()) : 1;
}

void ToggleSwitch::hear(TouchEvent& event) {
  const Touch& touch = event.changed;
  event.taken = true;
  if (!enabled() || event.left) return;
  if (touch.phase == Touch::Phase::began && touch_ < 0) {
    touch_ = touch.id;
    pushed_ = false;
    push(true);
  } else if (touch.id == touch_ && touch.phase == Touch::Phase::moved) {
    if (!pushed_ && std::abs(touch.place.x - touch.began.x) > touch.slip()) {
      pushed_ = true;
      motion_.reset();
      if (Stage* here = stage()) here->claim(touch.id, shared_from_this());
    }
    if (!pushed_) return;
    const float by = fromStage(touch.place).x - fromStage(touch.began).x;
    slide(std::clamp(float(on_) + by / way(), 0.f, 1.f));
  } else if (touch.id == touch_ && touch.phase == Touch::Phase::ended) {
    touch_ = -1;
    push(false);
    if (!pushed_ && !event.tapped()) return;
    const bool on = pushed_ ? place_ > 0.5f : !on_;
    if (on != on_) playClick(*this);
    setOn(on);
  }
}

bool ToggleSwitch::pressed(const KeyInput& key) {
  const bool turns = key.key == Key::enter || key.key == Key::space;
  if (!turns && key.key != Key::left && key.key != Key::right) return false;
  if (key.down && !key.repeated && enabled()) {
    const bool on = turns ? !on_ : key.key == Key::right;
    if (on == on_) return true;
    playClick(*this);
    setOn(on);
  }
  return true;
}

Property ToggleSwitch::property(std::string_view named) {
  if (named == "place")
    return {[this] { return double(place_); }, [this](double place) { slide(float(place)); }};
  return Control::property(named);
}

Point ToggleSwitch::measure() {
  Point size;
  for (const Side& side : sides_) {
    if (side.track)
      size = {std::max(size.x, layoutSize(*side.track).x), std::max(size.y, layoutSize(*side.track).y)};
    if (thumb_) size.x = std::max(size.x, side.label->textWidth() + thumb_->width() + 2 * inset_ + 16);
  }
  return size;
}

void ToggleSwitch::arrange() {
  for (const Side& side : sides_)
    if (side.track) layoutAt(*side.track, Rect{0, 0, ownWidth(), ownHeight()});
  slide(place_);
}

void ToggleSwitch::slide(float place) {
  place_ = place;
  if (!thumb_) return;
  const float thumb = thumb_->width(), left = inset_ + place * way();
  layoutAt(*thumb_, Point{left, (ownHeight() - thumb_->height()) / 2});
  for (const bool which : {false, true}) {
    const Side& side = sides_[which];
    const float split = place * ownWidth(), from = which ? 0 : split, to = which ? split : ownWidth();
    side.window->moveTo(from, 0);
    side.window->setSize(to - from, ownHeight());
    // Each label stands in the middle of what its position leaves free, and moves along with the thumb.
    const float room = ownWidth() - thumb - inset_, width = side.label->textWidth();
    const float rest = which ? (room - width) / 2 + (left - inset_ - way())
                             : inset_ + thumb + (room - width) / 2 + (left - inset_);
    side.label->moveTo(rest, (ownHeight() - side.label->textHeight()) / 2);
  }
}

}  // namespace quennary
