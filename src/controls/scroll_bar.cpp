#include "controls/scroll_bar.h"

#include "controls/pressable.h"
#include "display/stage.h"

namespace quennary {
namespace {

constexpr float kShortest = 28;

}  // namespace

ScrollBar::ScrollBar(bool down) : down_(down) {
  onTouch(scope_, [this](TouchEvent& event) { hear(event); });
}

void ScrollBar::show(double first, double seen) {
  if (first == first_ && seen == seen_) return;
  first_ = first;
  seen_ = seen;
  arrange();  // at once: this comes with each frame of a scroll
}

Point ScrollBar::measure() { return {thickness_, thickness_}; }

void ScrollBar::arrange() {
  if (track_) layoutAt(*track_, Rect{0, 0, ownWidth(), ownHeight()});
  const float whole = down_ ? ownHeight() : ownWidth();
  // Pulled beyond an end it gets shorter there, as if it were pushed together.
  const float over = float(std::max(0.0, -first_) + std::max(0.0, first_ + seen_ - 1));
  length_ = std::min(whole, std::max(kShortest, whole * float(std::clamp(seen_, 0.0, 1.0))));
  const double hidden = std::max(1e-9, 1 - seen_);
  const float way = float(std::clamp(first_ / hidden, 0.0, 1.0));
  length_ = std::max(std::min(whole, 10.f), length_ - over * whole);
  start_ = way * (whole - length_);
  if (!thumb_) return;
  const Rect place = down_ ? Rect{0, start_, ownWidth(), length_} : Rect{start_, 0, length_, ownHeight()};
  layoutAt(*thumb_, place);
}

void ScrollBar::hear(TouchEvent& event) {
  const Touch& touch = event.changed;
  event.taken = true;
  hovered_ = !event.left;
  if (event.left) return;
  const float at = along(fromStage(touch.place)), whole = down_ ? ownHeight() : ownWidth();
  if (touch.phase == Touch::Phase::began && touch_ < 0) {
    if (Stage* here = stage()) here->claim(touch.id, shared_from_this());
    touch_ = touch.id;
    grabbed_ = at - start_;
    if (grabbed_ >= 0 && grabbed_ <= length_) return;
    moved(std::clamp(first_ + (grabbed_ < 0 ? -seen_ : seen_), 0.0, std::max(0.0, 1 - seen_)));
    grabbed_ = -1;  // a press on the track doesn't push the thumb
  } else if (touch.id == touch_ && touch.phase == Touch::Phase::moved && grabbed_ >= 0) {
    const float way = std::max(1.f, whole - length_);
    moved(std::clamp((at - grabbed_) / way, 0.f, 1.f) * std::max(0.0, 1 - seen_));
  } else if (touch.id == touch_ && touch.phase == Touch::Phase::ended) {
    touch_ = -1;
  }
}

}  // namespace quennary
