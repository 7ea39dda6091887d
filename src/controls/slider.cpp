/*
 * Turns touches and keys into values of a range, and the value back into places for track, fill
 * and thumb. hear() and arrange() share one geometry: the thumb's middle travels from half its
 * width to as far before the right end, so a change in one has to be made in the other. touch_
 * remembers a touch from its beginning to its end, and a second finger moves nothing meanwhile.
 */
#include "controls/slider.h"

#include "display/stage.h"

namespace quennary {
namespace {

constexpr double kPage = 0.1;  // of the whole, for keys where there are no steps

}  // namespace

Slider::Slider() {
  setHandCursor(true);
  onTouch(scope_, [this](TouchEvent& event) { hear(event); });
}

void Slider::setEnabled(bool enabled) {
  Control::setEnabled(enabled);
  setHandCursor(enabled);
  alpha = enabled ? 1 : 0.45f;
  // A touch still under way is forgotten, so its later moves and its end do nothing, even if the
  // slider is enabled again at once.
  touch_ = -1;
}

void Slider::hear(TouchEvent& event) {
  const Touch& touch = event.changed;
  event.taken = true;
  if (thumb_) thumb_->brightness = event.left || !enabled() ? 1 : 1.15f;
  if (!enabled() || event.left) return;
  const float x = fromStage(touch.place).x, half = thumbWidth() / 2;
  const float way = std::max(1.f, ownWidth() - thumbWidth());
  const float middle = half + way * float(part());
  // With a width of 220 and a thumb of 20, x = 60 with grabbed_ at 0 gives (60 - 10) / 200 = 0.25,
  // which is 25 in a range from 0 to 100.
  const auto put = [&] { setValue(least() + (most() - least()) * double((x - grabbed_ - half) / way)); };
  if (touch.phase == Touch::Phase::began && touch_ < 0) {
    touch_ = touch.id;
    const bool onThumb = std::abs(x - middle) <= std::max(half, 20.f);
    // Held off its middle, the thumb keeps that distance instead of jumping; pressed elsewhere,
    // its middle goes to the finger.
    grabbed_ = onThumb ? x - middle : 0;
    // Only a finger that pushes along the track is meant for it; others scroll what it stands in.
    pushed_ = touch.id == 0 || onThumb;
    if (!pushed_) return;
    if (Stage* here = stage()) here->claim(touch.id, shared_from_this());
    put();
  } else if (touch.id == touch_ && touch.phase == Touch::Phase::moved) {
    if (!pushed_ && std::abs(x - fromStage(touch.previous).x) > std::abs(touch.place.y - touch.previous.y)) {
      pushed_ = true;
      if (Stage* here = stage()) here->claim(touch.id, shared_from_this());
    }
    if (pushed_) put();
  } else if (touch.id == touch_ && touch.phase == Touch::Phase::ended) {
    touch_ = -1;
    // A finger that tapped without pushing has set nothing yet, so the value follows here, before
    // "settled".
    if (!pushed_ && event.tapped()) put();
    if (!event.cancelled) raise("settled");
  }
}

bool Slider::pressed(const KeyInput& key) {
  const double one = step() > 0 ? step() : (most() - least()) * kPage / 2;
  // In a range from 0 to 10 with steps of 5 a tenth would be 1, so the page keys move by 5 as
  // well.
  const double many = std::max(one, (most() - least()) * kPage);
  double value = this->value();
  switch (key.key) {
    case Key::left:
    case Key::down:
      value -= one;
      break;
    case Key::right:
    case Key::up:
      value += one;
      break;
    case Key::pageDown:
      value -= many;
      break;
    case Key::pageUp:
      value += many;
      break;
    case Key::home:
      value = least();
      break;
    case Key::end:
      value = most();
      break;
    default:
      return false;
  }
  if (!enabled()) return true;
  if (key.down)
    setValue(value);
  else
    raise("settled");
  return true;
}

Point Slider::measure() {
  Point size = track_ ? layoutSize(*track_) : Point{};
  if (thumb_) size.y = std::max(size.y, layoutSize(*thumb_).y);
  return size;
}

void Slider::arrange() {
  const float half = thumbWidth() / 2, middle = half + (ownWidth() - 2 * half) * float(part());
  const auto centred = [&](DisplayObject& skin, float width) {
    const float height = layoutSize(skin).y;
    layoutAt(skin, Rect{0, (ownHeight() - height) / 2, width, height});
  };
  if (track_) centred(*track_, ownWidth());
  if (fill_) centred(*fill_, std::max(1.f, middle));
  if (thumb_) layoutAt(*thumb_, Point{middle - half, (ownHeight() - thumb_->height()) / 2});
}

}  // namespace quennary
