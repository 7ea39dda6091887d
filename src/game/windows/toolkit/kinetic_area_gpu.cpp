#include "game/windows/toolkit/kinetic_area_gpu.h"

namespace quennary {

KineticScrollAreaGpu::KineticScrollAreaGpu(const DisplayObjectPtr& content, const Rect& view,
                                           const Rect& bounds, float leastScale, float mostScale,
                                           bool horizontal, bool vertical)
    : KineticBox(content, view, horizontal, vertical, 1), _contentBounds(bounds) {
  resize(int(view.x), int(view.y), int(view.width), int(view.height));
  setZoom(leastScale, mostScale);
}

void KineticScrollAreaGpu::resize(int x, int y, int width, int height) {
  KineticBox::resize(x, y, width, height);
  setMargin({float(width) / 2, float(height) / 2});  // each edge of the content can come to the middle
}

Point KineticScrollAreaGpu::middle() const {
  return Point{_contentBounds.x, _contentBounds.y} + position() * (1 / zoom());
}

void KineticScrollAreaGpu::showMiddle(Point place, double seconds) {
  scrollTo((place - Point{_contentBounds.x, _contentBounds.y}) * zoom(), seconds);
}

void KineticScrollAreaGpu::disable() {
  stopMoving();
  touchable = false;
}

void KineticScrollAreaGpu::placeContent(Point corner) {
  KineticBox::placeContent(corner - Point{_contentBounds.x, _contentBounds.y} * zoom());
}

}  // namespace quennary
