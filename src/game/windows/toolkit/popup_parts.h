#pragma once

#include <memory>

#include "controls/layout_group.h"
#include "display/image.h"
#include "game/windows/toolkit/sounded_button.h"

namespace quennary {

/// The standard ground of a pop-up: a repeating pattern in a frame that stretches. Sizes are those of the
/// frame.
class DefaultPopupBackground : public Container {
 public:
  DefaultPopupBackground();
  void setWidth(float width) override;
  void setHeight(float height) override;
  Rect localBounds() const override { return frame_->localBounds(); }

 private:
  void fit(float width, float height);
  std::shared_ptr<Image> backdrop_, frame_;
};

/// The button that sits on the frame. It stays where its window puts it, and raises "triggered".
class DefaultPopupCloseButton : public Container, public LayoutObject {
 public:
  DefaultPopupCloseButton();

 private:
  Scope scope_;
};

/// A picture that layouts can place, or leave alone.
class ImageLayout : public Image, public LayoutObject {
 public:
  using Image::Image;
  void move(float newX, float newY) { moveTo(newX, newY); }
};

}  // namespace quennary
