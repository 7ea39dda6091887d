#pragma once

#include "controls/layout_group.h"

namespace quennary {

/// The two dashed rings that turn behind the icon of a free slot. Their middle is the origin, and for layouts
/// they are a single point.
class RingsAnimationUI : public Container {
 public:
  /// The factory's rings turn evenly. Those of the mining bots search: the inner one narrows and widens.
  enum class Manner { steady, searching };

  RingsAnimationUI();

  /// Both start again from rest.
  void animate(Manner manner = Manner::steady);
  void stop();
  Rect localBounds() const override { return {0, 0, 1, 1}; }

 private:
  void search(size_t step);

  DisplayObjectPtr outer_, inner_;
  Scope motion_;
};

}  // namespace quennary
