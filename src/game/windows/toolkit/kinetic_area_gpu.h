#pragma once

#include "game/windows/toolkit/kinetic_content.h"

namespace quennary {

/// A large content that is pulled in all directions and made larger and smaller with two fingers. What one
/// touches stays under the finger. Let go, a large content always covers the middle of the view, and a small
/// one stays inside.
class KineticScrollAreaGpu : public KineticContent {
 public:
  KineticScrollAreaGpu(const DisplayObjectPtr& content, const Rect& view, const Rect& bounds,
                       float leastScale = 0.3f, float mostScale = 1.2f, bool horizontal = true,
                       bool vertical = true);

  void enable();
  void disable();  ///< takes no touches; what still moves comes to rest
  /// 0 at the smallest scale, 1 at the largest.
  float getScalePerc() const { return (scrollContent->scaleX - least_) / (most_ - least_); }
  void dispose();

  std::string_view kind() const override { return "kinetic"; }

 private:
  void hear(const TouchEvent& event);
  void hold(Point place);
  void update();

  const float least_, most_;
  Scope touchScope_;
};

}  // namespace quennary
