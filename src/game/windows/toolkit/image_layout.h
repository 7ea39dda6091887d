#pragma once

#include "controls/layout_group.h"
#include "display/image.h"

namespace quennary {

/// A picture that layouts can place, or leave alone.
class ImageLayout : public Image, public LayoutObject {
 public:
  using Image::Image;
  void move(float newX, float newY) { moveTo(newX, newY); }
};

}  // namespace quennary
