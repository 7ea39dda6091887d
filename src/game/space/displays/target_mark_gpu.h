#pragma once

#include <array>
#include <memory>

#include "display/display_object.h"

namespace quennary {

/// The rings around the own ship's target. They close in on it when they appear, and four of them turn at
/// different speeds.
class TargetMarkGpu {
 public:
  explicit TargetMarkGpu(Container& layer);

  void show();
  void hide() { rings_->visible = false; }
  void setColor(Rgb color) { rings_->tint = color; }
  /// Fits the rings to art of this width.
  void updateSize(float width);
  void advance(double seconds);

 private:
  const std::shared_ptr<Container> rings_;
  std::array<DisplayObject*, 6> images_{};  // in the order of their table; none until the art has come
  float scale_ = 1;
  double shown_ = 0;  // seconds
  Scope scope_;
};

}  // namespace quennary
