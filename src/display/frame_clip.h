#pragma once

#include "display/image.h"
#include "display/motion.h"

namespace quennary {

/// An animation of textures, advanced by a FrameClock (`motion.add(clip)`) or by hand. Each time it has shown
/// its last frame for its full time it raises "complete"; one that does not loop stays there, and play()
/// restarts it.
class FrameClip : public Image, public Animated {
 public:
  using Frames = std::vector<TexturePtr>;
  explicit FrameClip(Frames frames, double perSecond = 24, bool loop = true);

  double perSecond;  ///< the frame rate; change it at any time
  bool loop;

  void play();
  void stop() { playing_ = false; }
  bool playing() const { return playing_; }

  /// Shows a frame, the first is 0; plays on from there if it plays.
  void goTo(size_t frame);
  size_t frame() const { return frame_; }
  size_t frameCount() const { return frames_.size(); }
  /// Begins with the first of these frames.
  void setFrames(Frames frames);
  void append(const Frames& frames);
  void reverse();

  /// Calls each time the clip comes to this frame by playing.
  void atFrame(Scope& scope, size_t frame, std::function<void()> function);

  void advance(double seconds) override;
  std::string_view kind() const override { return "clip"; }

 private:
  void show(size_t frame);
  void arrive(size_t frame);

  Frames frames_;
  size_t frame_ = 0;
  double shown_ = 0;  // how much of this frame's time is over, 1 is all
  bool playing_ = true, ended_ = false;
  struct Mark {
    size_t frame;
    CallbackPtr<> callback;
  };
  std::vector<Mark> marks_;
};

}  // namespace quennary
