#pragma once

#include <functional>
#include <string>
#include <vector>

#include "display/display_object.h"

namespace quennary {

/// Numbered frames for a container, at which its texts are filled and its children are shown, started and
/// stopped. It belongs to the container and runs while that is on the stage:
///
///     Timeline& timeline = Timeline::of(*picture);
///     timeline.showChild(0, "beacon_right", false).playChild(40, "beacon_left").play(120);
///
/// The first frame is 0. Children are found by their path when the frame is reached.
class Timeline {
 public:
  static Timeline& of(Container& container);

  Timeline& atFrame(Scope& scope, size_t frame, std::function<void()> function);
  Timeline& showChild(size_t frame, std::string path, bool visible = true);
  /// Starts a FrameClip, or the timeline of a container, from its first frame.
  Timeline& playChild(size_t frame, std::string path);
  Timeline& stopChild(size_t frame, std::string path);

  /// Sets the length and plays from the first frame, whose actions run at once. After the last frame the
  /// container raises "complete".
  void play(size_t frames, double perSecond = 24, bool loop = true);
  void restart() { play(frames_, perSecond_, loop_); }
  void stop() { running_.reset(); }
  bool playing() const { return !running_.empty(); }
  size_t frame() const { return frame_; }

 private:
  struct Action {
    size_t frame;
    CallbackPtr<> callback;
  };
  Timeline& atChild(size_t frame, std::string path, std::function<void(const DisplayObjectPtr&)> function);
  void advance(double seconds);
  void enter(size_t frame);

  Container* container_ = nullptr;
  std::vector<Action> actions_;
  size_t frames_ = 1, frame_ = 0;
  double perSecond_ = 24, elapsed_ = 0;  // elapsed: the part of the current frame's time that has passed
  bool loop_ = true;
  Scope running_, scope_;
};

}  // namespace quennary
