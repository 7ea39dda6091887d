#pragma once

#include <vector>

#include "game/assets/models/clip_sprite.h"

namespace quennary {

/// The menu at the top of the screen. Its panel slides down from behind the edge, just as far as its entries
/// need, and leaves again when one of them is chosen.
class UICockpit final : public Container {
 public:
  UICockpit();
  /// Of the button alone, and as much on its other side: the middle stays where it is when the menu opens.
  Rect localBounds() const override { return bounds_; }

 private:
  void layOut();
  void open(bool open);

  const std::shared_ptr<ClipSprite> art_, menu_;
  Rect bounds_;
  float down_ = 0;  // where the open panel stands
  bool open_ = false;
  Scope sliding_, scope_;
};

}  // namespace quennary
