#include "game/space/displays/image_animation.h"

#include <cmath>

#include "game/core/angles.h"

namespace quennary {
namespace {

double wrapped(double frame, int count) { return frame - std::floor(frame / count) * count; }

}  // namespace

ImageAnimation::ImageAnimation(int maxFrames) : Image(nullptr), maxFrames(maxFrames) { visible = false; }

void ImageAnimation::setFrames(FramesPtr frames, bool mirrored) {
  frames_ = std::move(frames);
  mirrored_ = mirrored && frames_ && frames_->size() > 1;
  visible = frames_ != nullptr;
  if (!visible) setTexture(nullptr);
  show();
}

void ImageAnimation::setCurrentFrame(double frame) {
  stop();
  const double now = wrapped(frame, maxFrames);
  if (std::exchange(frame_, now) != now) show();
}

double ImageAnimation::wayTo(double frame) const {
  // Exactly half a turn keeps its sign.
  const double way = wrapped(frame, maxFrames) - frame_;
  return std::abs(way) * 2 > maxFrames ? way - std::copysign(maxFrames, way) : way;
}

void ImageAnimation::playTo(double frame, std::function<void()> finish) {
  if (running_ && std::abs(std::remainder(from_ + way_ - frame, maxFrames)) < 0.01)
    finish_ = std::move(finish);
  else
    playToTimed(frame, std::abs(wayTo(frame)) / framerate, std::move(finish));
}

void ImageAnimation::playToTimed(double frame, double seconds, std::function<void()> finish) {
  // A ship that is steered anew in every frame would never get past the slow start of its curve.
  curve_ = running_ && equation == Ease::quadInOut ? Ease::quadOut : equation;
  from_ = frame_;
  way_ = wayTo(frame);
  passed_ = 0;
  duration_ = seconds;
  finish_ = std::move(finish);
  running_ = true;
}

void ImageAnimation::stop() {
  running_ = false;
  finish_ = nullptr;
}

void ImageAnimation::advance(double seconds) {
  if (!running_) return;
  passed_ += seconds;
  running_ = passed_ < duration_;
  frame_ = wrapped(from_ + way_ * (running_ ? curve_(passed_ / duration_) : 1), maxFrames);
  show();
  if (!running_ && finish_) std::exchange(finish_, nullptr)();
}

void ImageAnimation::show() {
  if (!frames_ || frames_->empty()) return;
  const double count = double(mirrored_ ? 2 * (frames_->size() - 1) : frames_->size());  // in a full turn
  const double turns = mirrored_ ? wrapped(frame_ / maxFrames + 0.25, 1) : frame_ / maxFrames;
  const double drawn = turns * count, nearest = std::round(drawn);
  const bool flipped = mirrored_ && nearest > count / 2;
  scaleX = flipped ? -std::abs(scaleX) : std::abs(scaleX);
  const TexturePtr& drawing = (*frames_)[size_t(flipped ? count - nearest : nearest) % frames_->size()];
  if (drawing != texture()) {
    setTexture(drawing);
    centrePivot();
  }
  rotation = float((drawn - nearest) / count * FrameAngle::kTurn);
}

}  // namespace quennary
