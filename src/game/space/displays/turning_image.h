#pragma once

#include "display/image.h"
#include "display/motion.h"
#include "game/assets/textures/texture_library.h"

namespace quennary {

/// Art that was drawn from several sides, turned to any side: it shows the drawing that is next to its
/// heading and turns that the rest of the way. Headings are counted in the 96 frames of FrameAngle.
class TurningImage : public Image, public Animated {
 public:
  /// Nothing is seen before it has frames.
  TurningImage() : Image(nullptr) { visible = false; }

  void setFrames(FramesPtr frames);
  double frame() const { return frame_; }
  void setFrame(double frame);
  /// The shorter way, beginning and ending softly.
  void turnTo(double frame, double framesPerSecond = 80);

  void advance(double seconds) override;

 private:
  void show();

  FramesPtr frames_;
  double frame_ = 0, from_ = 0, way_ = 0;
  double passed_ = 0, duration_ = 0;
};

}  // namespace quennary
