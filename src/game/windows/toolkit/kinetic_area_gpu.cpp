#include "game/windows/toolkit/kinetic_area_gpu.h"

#include "display/stage.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/core/loop.h"

namespace quennary {
namespace {

constexpr double kMargin = 20;  // around the content

}  // namespace

KineticScrollAreaGpu::KineticScrollAreaGpu(const DisplayObjectPtr& content, const Rect& view,
                                           const Rect& bounds, float leastScale, float mostScale,
                                           bool horizontal, bool vertical)
    : KineticContent(content, view, bounds, horizontal, vertical), least_(leastScale), most_(mostScale) {
  add(content);
  Global::loop->add(scope_, [this] { update(); });
  enable();
}

void KineticScrollAreaGpu::enable() {
  touchScope_.reset();
  scrollContent->onTouch(touchScope_, [this](TouchEvent& event) { hear(event); });
}

void KineticScrollAreaGpu::disable() { touchScope_.reset(); }

/// From now on this point of the content follows the finger, and stays in place when its size changes.
void KineticScrollAreaGpu::hold(Point place) {
  const Point held = scrollContent->matrix().inverse()(place);
  if (_horz) {
    scrollContent->pivotX = held.x;
    scrollContent->x = place.x;
  }
  if (_vert) {
    scrollContent->pivotY = held.y;
    scrollContent->y = place.y;
  }
}

void KineticScrollAreaGpu::hear(const TouchEvent& event) {
  if (Global::keyboard) Global::keyboard->informInput();
  const Touch& touch = event.changed;
  const std::vector<const Touch*> all = fingers();
  if (touch.phase == Touch::Phase::began && all.size() == 1) begin(touch);
  if (touch.phase != Touch::Phase::moved || !pulls(event)) return;
  const Point now = fromStage(touch.place), before = fromStage(touch.previous);
  if (all.size() == 2) {
    const Touch& other = *all[all[0]->id == touch.id];
    const Point still = fromStage(other.place);
    hold((before + still) * 0.5f);
    const float distance = (before - still).length();
    // Fingers that were on one spot say nothing about a size.
    const float factor = distance > 0 ? (now - still).length() / distance : 1;
    if (_horz) scrollContent->scaleX = std::clamp(scrollContent->scaleX * factor, least_, most_);
    if (_vert) scrollContent->scaleY = std::clamp(scrollContent->scaleY * factor, least_, most_);
    const Point middle = (now + still) * 0.5f;
    if (_horz) scrollContent->x = middle.x;
    if (_vert) scrollContent->y = middle.y;
  } else if (all.size() == 1) {
    hold(before);
    _moveDelta = {now.x - before.x, now.y - before.y};
    if (_horz) scrollContent->x = now.x;
    if (_vert) scrollContent->y = now.y;
  }
}

void KineticScrollAreaGpu::update() {
  // A disabled area springs back even under a finger.
  if (!touchScope_.empty() && !fingers().empty()) return damp();
  const auto tooFar = [](double place, double size, double first, double view) {
    const double half = view * 0.5, small = size < half;
    const double least = small ? first : half - size, most = small ? view - size : first + half;
    return place - std::clamp(place, least, std::max(least, most));
  };
  const DisplayObject& it = *scrollContent;
  const Rect& bounds = _contentBounds;
  moveOn({tooFar(it.x + it.scaleX * (bounds.x - it.pivotX) - kMargin, it.scaleX * bounds.width + 2 * kMargin,
                 _visibleArea.x, _visibleArea.width),
          tooFar(it.y + it.scaleY * (bounds.y - it.pivotY) - kMargin, it.scaleY * bounds.height + 2 * kMargin,
                 _visibleArea.y, _visibleArea.height)});
}

void KineticScrollAreaGpu::dispose() {
  disable();
  scope_.reset();
  removeFromParent();
}

}  // namespace quennary
