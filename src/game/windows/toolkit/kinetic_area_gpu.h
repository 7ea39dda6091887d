#pragma once

#include "game/windows/toolkit/kinetic_scroll_area.h"

namespace quennary {

/// A large content that is pulled in all directions, and made larger and smaller with two fingers or the
/// wheel. Each of its places can be brought to the middle of the view.
class KineticScrollAreaGpu : public KineticBox {
 public:
  KineticScrollAreaGpu(const DisplayObjectPtr& content, const Rect& view, const Rect& bounds,
                       float leastScale = 0.3f, float mostScale = 1.2f, bool horizontal = true,
                       bool vertical = true);

  Point middle() const;  ///< of what is seen, in the content
  void showMiddle(Point place, double seconds = 0);
  void resize(int x, int y, int width, int height);
  void disable();  ///< takes no touches
  void enable() { touchable = true; }

  // No caller in the game.
  float getScalePerc() const { return zoomPart(); }
  void dispose() { removeFromParent(); }

 protected:
  Point contentSize(Point) override { return {_contentBounds.width, _contentBounds.height}; }
  void placeContent(Point corner) override;

 private:
  const Rect _contentBounds;
};

}  // namespace quennary
