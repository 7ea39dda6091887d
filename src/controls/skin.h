#pragma once

#include <functional>
#include <memory>

#include "controls/control.h"
#include "display/shape.h"

namespace quennary {

/// A background that is drawn anew, from shapes, for every size it is given.
class Skin final : public Control {
 public:
  using Draw = std::function<void(Shape& shape, float width, float height)>;

  explicit Skin(Draw draw, Point least = {}) : draw_(std::move(draw)), shape_(make<Shape>()) {
    setLimits(least, {});
    add(shape_);
    touchable = false;
  }

 protected:
  void arrange() override {
    shape_->clear();
    draw_(*shape_, ownWidth(), ownHeight());
  }

 private:
  Draw draw_;
  std::shared_ptr<Shape> shape_;
};

}  // namespace quennary
