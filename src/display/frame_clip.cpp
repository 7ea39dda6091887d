/*
 * Turns elapsed time into steps through a list of textures. advance() gathers time in shown_,
 * counted in frames, and spends it frame by frame through arrive(), which calls the functions
 * marked for that frame; goTo() jumps without calling them.
 */
#include "display/frame_clip.h"

namespace quennary {

FrameClip::FrameClip(Frames frames, double perSecond, bool loop)
    : Image(frames.empty() ? nullptr : frames.front()),
      perSecond(perSecond),
      loop(loop),
      frames_(std::move(frames)) {}

void FrameClip::show(size_t frame) {
  if (frame >= frames_.size()) return;
  frame_ = frame;
  if (texture() != frames_[frame]) setTexture(frames_[frame]);
}

void FrameClip::play() {
  if (ended_) goTo(0);
  playing_ = true;
}

void FrameClip::goTo(size_t frame) {
  show(frames_.empty() ? 0 : std::min(frame, frames_.size() - 1));
  shown_ = 0;
  ended_ = false;
}

void FrameClip::setFrames(Frames frames) {
  frames_ = std::move(frames);
  goTo(0);
}

void FrameClip::append(const Frames& frames) {
  const bool first = frames_.empty();
  frames_.insert(frames_.end(), frames.begin(), frames.end());
  if (first) goTo(0);
}

void FrameClip::reverse() {
  std::reverse(frames_.begin(), frames_.end());
  // The mirrored index keeps the same picture: of 5 frames, 1 becomes 3.
  if (!frames_.empty()) goTo(frames_.size() - 1 - frame_);
}

void FrameClip::atFrame(Scope& scope, size_t frame, std::function<void()> function) {
  std::erase_if(marks_, [](const Mark& mark) { return !mark.callback->live(); });
  marks_.push_back({frame, std::make_shared<Callback<>>(scope, std::move(function))});
}

void FrameClip::arrive(size_t frame) {
  if (marks_.empty()) {
    frame_ = frame;  // its texture follows when the clip has come to rest
    return;
  }
  show(frame);
  for (size_t i = 0; i < marks_.size(); ++i)
    if (marks_[i].frame == frame) {
      // Held by a copy, since the function may add marks and so move or erase this entry.
      const CallbackPtr<> callback = marks_[i].callback;
      (*callback)();
    }
}

void FrameClip::advance(double seconds) {
  if (!playing_ || frames_.empty() || perSecond <= 0) return;
  const double count = double(frames_.size());
  shown_ += seconds * perSecond;
  if (shown_ < 1) return;
  // Whole rounds are dropped after a long pause: with 10 frames, 47.3 becomes 17.3, which still
  // passes the end and, looping, lands on the same frame.
  if (shown_ > 2 * count) shown_ = std::fmod(shown_, count) + count;

  static const Name complete("complete");
  const DisplayObjectPtr alive = shared_from_this();  // whatever those do who are told
  while (playing_ && shown_ >= 1) {
    shown_ -= 1;
    if (frame_ + 1 < frames_.size()) {
      arrive(frame_ + 1);
      continue;
    }
    // Settled before "complete" is raised, so that a listener's play() restarts from frame 0.
    if (!loop) {
      playing_ = false;
      ended_ = true;
      shown_ = 0;
    }
    // Remembered so that a listener's jump to another frame is not undone by the step to 0.
    const size_t last = frame_;
    if (listens(complete)) raise(complete);
    if (loop && playing_ && frame_ == last) arrive(0);
  }
  show(frame_);
}

}  // namespace quennary
