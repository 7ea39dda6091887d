#pragma once

#include "base/scope.h"
#include "controls/layout_group.h"

namespace quennary {

class Shape;
class TextField;

/// Who plays: name, side, level and money. A press opens the account.
class UIPlayerStatus final : public LayoutGroup {
 public:
  UIPlayerStatus();

  // All of it can be pressed, not only what stands on it.
  DisplayObject* hit(Point local) override { return visible && covers(local) ? this : nullptr; }
  bool covers(Point local) const override { return localBounds().contains(local); }

 private:
  void update();

  std::shared_ptr<Shape> mark_;
  std::shared_ptr<TextField> name_, level_, credits_, solar_;
  Scope scope_;
};

}  // namespace quennary
