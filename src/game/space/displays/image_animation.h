#pragma once

#include <functional>

#include "display/image.h"
#include "display/motion.h"
#include "game/assets/textures/texture_library.h"

namespace quennary {

/// Art that was drawn from several sides, turned to any side: it shows the drawing that is nearest to its
/// heading and rotates that the rest of the way. Headings count in frames, 96 to a turn for ships and 1440
/// for drones, and may lie between two of them. It turns when somebody advances it.
class ImageAnimation : public Image, public Animated {
 public:
  /// Nothing is seen before it has its drawings, but it can be turned already.
  explicit ImageAnimation(int maxFrames);

  const int maxFrames;
  double framerate = 25;  ///< frames a second
  Curve equation = Ease::linear;

  /// The drawings go once around, from the right. `mirrored` ones go only from straight up over the right to
  /// straight down, and serve the left half as their mirror images. Without any, nothing is seen.
  void setFrames(FramesPtr frames, bool mirrored = false);
  double currentFrame() const { return frame_; }
  /// Ends a turn without its callback.
  void setCurrentFrame(double frame);
  /// Turns the shorter way. A later turn replaces this one, whose `finish` is then never called.
  void playTo(double frame, std::function<void()> finish = {});
  void playToTimed(double frame, double seconds, std::function<void()> finish = {});
  void stop();

  void advance(double seconds) override;

 private:
  double wayTo(double frame) const;
  void show();

  FramesPtr frames_;
  std::function<void()> finish_;
  Curve curve_ = Ease::linear;
  double frame_ = 0, from_ = 0, way_ = 0, passed_ = 0, duration_ = 0;
  bool running_ = false, mirrored_ = false;
};

}  // namespace quennary
