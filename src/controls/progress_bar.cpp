#include "controls/progress_bar.h"

#include "display/image.h"
#include "display/motion.h"
#include "display/stage.h"

namespace quennary {

void ProgressBar::setPlannedFill(const DisplayObjectPtr& skin) {
  replacePart(plannedFill_, skin, background_ ? 1 : 0);
}

void ProgressBar::setFill(const DisplayObjectPtr& skin, bool cut) {
  replacePart(fill_, skin, size_t(background_ != nullptr) + size_t(plannedFill_ != nullptr));
  window_ = cut ? make<Quad>(0.f, 0.f) : nullptr;
  if (skin) skin->setMask(window_);
}

void ProgressBar::fillTo(double value, double seconds) {
  const double from = shown_;
  motion_.reset();
  glides_ = true;
  setValue(value);
  glides_ = false;
  Stage* const here = stage();
  if (!here) return valueChanged();
  here->motion().tween(motion_, seconds).change(from, part(), [this](double part) {
    shown_ = part;
    rearrange();
  });
}

void ProgressBar::valueChanged() {
  if (glides_) return;
  motion_.reset();
  shown_ = part();
  rearrange();
}

Point ProgressBar::measure() {
  Point size;
  for (const DisplayObjectPtr& skin : {background_, fill_})
    if (skin) size = {std::max(size.x, layoutSize(*skin).x), std::max(size.y, layoutSize(*skin).y)};
  return size;
}

void ProgressBar::fill(const DisplayObjectPtr& skin, double part) const {
  const Rect room{inset_, inset_, std::max(0.f, ownWidth() - 2 * inset_),
                  std::max(0.f, ownHeight() - 2 * inset_)};
  const float width = room.width * float(std::clamp(part, 0.0, 1.0));
  skin->visible = width > 0.5f;
  if (!skin->visible) return;
  if (skin == fill_ && window_) {
    layoutAt(*skin, room);
    const Matrix own = skin->matrix().inverse();
    const Rect seen = own.around({room.x, room.y, width, room.height});
    window_->moveTo(seen.x, seen.y);
    window_->setSize(seen.width, seen.height);
  } else {
    layoutAt(*skin, Rect{room.x, room.y, width, room.height});
  }
}

void ProgressBar::arrange() {
  if (background_) layoutAt(*background_, Rect{0, 0, ownWidth(), ownHeight()});
  if (top_) layoutAt(*top_, Rect{0, 0, ownWidth(), ownHeight()});
  if (fill_) fill(fill_, shown_);
  if (plannedFill_) fill(plannedFill_, most() > least() ? (planned_ - least()) / (most() - least()) : 0);
}

}  // namespace quennary
