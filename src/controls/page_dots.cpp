/*
 * Draws a row of dots that follows a scroll box. look() reads the box on each frame and asks for a
 * new arrangement only when the page count or the place has changed; arrange() then draws the dots
 * anew.
 */
#include "controls/page_dots.h"

namespace quennary {
namespace {

constexpr float kStep = 20, kHeight = 24, kSmall = 4, kWide = 14;
constexpr size_t kMost = 15;  // of more pages only a part of the way is shown

}  // namespace

PageDots::PageDots(const std::shared_ptr<ScrollBox>& box, Rgb color)
    : box_(box), dots_(make<Shape>()), color_(color) {
  add(dots_)->touchable = false;
  onFrame(scope_, [this](double) { look(); });
}

void PageDots::look() {
  const auto box = box_.lock();
  if (!box) return;
  const size_t count = box->pageCount();
  const float way = std::max(box->mostPosition().x, box->mostPosition().y);
  // The scrolled share of the way, in pages: at 450 of 900 with 4 pages it is 1.5.
  const float place = way > 0 ? std::max(box->position().x, box->position().y) / way * float(count - 1) : 0;
  if (count == count_ && std::abs(place - place_) < 0.005f) return;
  const bool resized = count != count_;
  count_ = count;
  place_ = place;
  if (resized) invalidate();
  rearrange();
}

Point PageDots::measure() { return {float(std::min(count_, kMost)) * kStep, kHeight}; }

void PageDots::arrange() {
  dots_->clear().noOutline();
  if (count_ < 2) return;
  const size_t shown = std::min(count_, kMost);
  // Squeezes the place onto the dots shown: with 29 pages and 15 dots, place 14 falls on dot 7.
  const float place = place_ * float(shown - 1) / float(count_ - 1);
  const float first = ownWidth() / 2 - float(shown - 1) / 2 * kStep;
  for (size_t i = 0; i < shown; ++i) {
    // The one that is seen is longer, and hands its length on while the pages move.
    const float near = std::clamp(1 - std::abs(place - float(i)), 0.f, 1.f);
    // At place 1.25, dot 1 is 17 broad and dot 2 is 11.
    const float half = kSmall + (kWide - kSmall) * near * 0.6f, x = first + float(i) * kStep;
    dots_->fill(near > 0.5f ? color_ : 0x4A6A8C)
        .rect({x - half, ownHeight() / 2 - kSmall, 2 * half, 2 * kSmall}, Corners::round(kSmall));
  }
}

}  // namespace quennary
