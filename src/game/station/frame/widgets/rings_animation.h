#pragma once

#include "controls/layout_group.h"

namespace quennary {

/// The two dashed rings that turn behind the icon of a free slot. Their middle is the origin, and for layouts
/// they are a single point.
class RingsAnimationUI : public Container {
 public:
  RingsAnimationUI();

  /// Both start again from rest.
  void animate();
  void stop();
  Rect localBounds() const override { return {0, 0, 1, 1}; }

 private:
  DisplayObjectPtr outer_, inner_;
  Scope motion_;
};

}  // namespace quennary
