#pragma once

#include <memory>

#include "display/display_object.h"

namespace quennary {

class FrameClock;

/// Decides which part of the sector is seen, and how large.
class Camera {
 public:
  /// Moves this part of the scene.
  Camera(FrameClock& motion, std::shared_ptr<Container> scene);

  Point position;  ///< in the middle of the screen
  /// Further by so much, unless it is frozen. Steps too small to be seen are left out.
  void move(float dx, float dy);
  void freeze() { frozen_ = true; }
  void unfreeze() { frozen_ = false; }

  /// 0 shows the world largest, 4 smallest.
  void zoomStep(int step);
  void tweenZoomStep(int step, double seconds = 4);
  float zoomScale() const { return scale_; }

  /// Shows what it was told, at the end of each frame of the world.
  void update();

 private:
  FrameClock& motion_;
  std::shared_ptr<Container> scene_;
  float scale_ = 1;
  bool frozen_ = false;
  Scope scope_;
};

}  // namespace quennary
