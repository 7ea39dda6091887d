#pragma once

#include "controls/layout_group.h"

namespace quennary {

/// A loose cluster of nine faint hexagons for the back of a slot's tile. Its pivot is its middle, and layouts
/// pass it over. Nothing is seen until animate().
class HexBgUI : public Container, public LayoutObject {
 public:
  HexBgUI();
  /// Lets them pop in one by one, at random moments after this many seconds.
  void animate(double delay = 0);

 private:
  Scope scope_;
};

}  // namespace quennary
