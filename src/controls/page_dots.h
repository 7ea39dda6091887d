#pragma once

#include <memory>

#include "controls/scroll_box.h"
#include "display/shape.h"

namespace quennary {

/// Shows how many pages a paging box has and which one is seen. Swipes and the arrows beside it turn them.
class PageDots : public Control {
 public:
  explicit PageDots(const std::shared_ptr<ScrollBox>& box, Rgb color = 0x5CC8FF);
  std::string_view kind() const override { return "pages"; }

 protected:
  Point measure() override;
  void arrange() override;

 private:
  void look();

  std::weak_ptr<ScrollBox> box_;
  std::shared_ptr<Shape> dots_;
  Rgb color_;
  size_t count_ = 0;
  float place_ = -1;  // in pages
  Scope scope_;
};

}  // namespace quennary
