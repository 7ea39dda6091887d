#include "game/space/displays/turning_image.h"

#include <cmath>

#include "game/core/angles.h"

namespace quennary {
namespace {

double wrapped(double frame) { return frame - std::floor(frame / FrameAngle::kFrames) * FrameAngle::kFrames; }

}  // namespace

void TurningImage::setFrames(FramesPtr frames) {
  frames_ = std::move(frames);
  visible = true;
  show();
}

void TurningImage::setFrame(double frame) {
  frame_ = wrapped(frame);
  duration_ = 0;
  show();
}

void TurningImage::turnTo(double frame, double framesPerSecond) {
  from_ = frame_;
  way_ = wrapped(frame - frame_);
  if (way_ > FrameAngle::kFrames / 2) way_ -= FrameAngle::kFrames;
  passed_ = 0;
  duration_ = std::abs(way_) / framesPerSecond;
}

void TurningImage::advance(double seconds) {
  if (duration_ <= 0) return;
  passed_ += seconds;
  const double part = std::min(1.0, passed_ / duration_);
  frame_ = wrapped(from_ + way_ * Ease::quadInOut(part));
  if (part >= 1) duration_ = 0;
  show();
}

void TurningImage::show() {
  if (!frames_ || frames_->empty()) return;
  const double drawn = frame_ / FrameAngle::kFrames * double(frames_->size()), nearest = std::round(drawn);
  const TexturePtr& picture = (*frames_)[size_t(nearest) % frames_->size()];
  if (picture != texture()) {
    setTexture(picture);
    centrePivot();
  }
  rotation = float((drawn - nearest) / double(frames_->size()) * FrameAngle::kTurn);
}

}  // namespace quennary
