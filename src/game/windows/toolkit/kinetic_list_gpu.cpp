#include "game/windows/toolkit/kinetic_list_gpu.h"

#include "game/core/global.h"
#include "game/core/loop.h"
#include "game/windows/toolkit/click_and_touch.h"
#include "game/windows/toolkit/tweens.h"

namespace quennary {
namespace {

constexpr int kNearStart = 30;
constexpr double kWheelPush = 10;  // a push that ends nine times as far

double rounded(double value) { return std::floor(value + 0.5); }

}  // namespace

KineticScrollListGpu::KineticScrollListGpu(const DisplayObjectPtr& content, const Rect& view,
                                           const Rect& bounds, bool horizontal, bool vertical)
    : KineticContent(content, view, bounds, horizontal, vertical) {
  moveTo(content->x, content->y);
  content->moveTo(0, 0);
  // Until the window says how large its view is, twice as much is seen.
  scrollClickArea->setScale(2);
  setMask(Rect{0, 0, view.width * 2, view.height * 2});
  add(content);
  if (auto* rows = dynamic_cast<Container*>(content.get())) {
    // Gaps between rows can be pulled too.
    const auto ground = make<Quad>(bounds.width, bounds.height, 0, 0.f);
    ground->name = "bounds";
    rows->insert(ground, 0);
  }
  checkCentering();
  Global::loop->add(scope_, [this] { update(); });
  for (const TouchKind kind : {ON_DOWN, ON_MOVE})
    ClickAndTouchGpu::add(scope_, *content, kind, [this](TouchEvent& event) { hear(event); });
  on(scope_, "wheel", [this](Event& event) { turnWheel(event); });
}

void KineticScrollListGpu::turnWheel(Event& event) {
  if (_contentBounds.height <= _visibleArea.height && _contentBounds.width <= _visibleArea.width) return;
  (_vert ? _moveDelta.y : _moveDelta.x) -= event.data["down"].real() * kWheelPush;
  event.stop();
}

void KineticScrollListGpu::checkCentering() {
  if (!_horz || scrollContent->width() >= _visibleArea.width) return;
  scrollContent->x = std::trunc(_visibleArea.width * 0.5f - scrollContent->width() * 0.5f);
}

void KineticScrollListGpu::hear(const TouchEvent& event) {
  const Touch& touch = event.changed;
  if (fingers().size() != 1) return;  // two of them hold it still
  if (touch.phase == Touch::Phase::began) return begin(touch);
  if (!pulls(event)) return;
  const Point by = fromStage(touch.place) - fromStage(touch.previous);
  _moveDelta = {by.x, by.y};
  if (_horz) scrollContent->x += by.x;
  if (_vert) scrollContent->y += by.y;
  if (disableOverScroll) clampDown(false);
  checkCentering();
}

/// The end comes last, so what is shorter than the view stands at its foot.
void KineticScrollListGpu::clampDown(bool stops) {
  const float before = scrollContent->y;
  scrollContent->y = std::max(std::min(before, 0.f), lastY());
  if (stops && scrollContent->y != before) _moveDelta.y = 0;
}

void KineticScrollListGpu::update() {
  const Rect at{scrollContent->x, scrollContent->y, _contentBounds.width, _contentBounds.height};
  contentPosition = at;
  if (!fingers().empty()) {
    damp();
    return report();
  }
  // What is shorter than the view stands at its start.
  const auto tooFar = [](double place, double size, double first, double view) {
    return size < view ? place : place - std::clamp(place, std::min(first, view - size), first);
  };
  Vector2D over;
  if (_vert)
    over.y = tooFar(at.y + scrollContent->scaleY * _contentBounds.y, at.height, _visibleArea.y,
                    _visibleArea.height);
  if (_horz)
    over.x =
        tooFar(at.x + scrollContent->scaleX * _contentBounds.x, at.width, _visibleArea.x, _visibleArea.width);
  if (disableOverScroll && over.y != 0 && at.height >= _visibleArea.height) over.y = _moveDelta.y = 0;
  if (moveOn(over) && disableOverScroll) clampDown(true);
  checkCentering();
  report();
}

void KineticScrollListGpu::report() const {
  if (!moveCallback_) return;
  const auto state = [](double place, double size, double view) {
    return size < view ? 2 : std::abs(place) <= kNearStart ? -1 : place == size - view ? 1 : 0;
  };
  if (_horz) moveCallback_(state(-rounded(scrollContent->x), _contentBounds.width, _visibleArea.width), 0);
  if (!_vert) return;
  const double place = -rounded(scrollContent->y);
  moveCallback_(state(place, rounded(_contentBounds.height), _visibleArea.height), int(place));
}

// Going somewhere.

void KineticScrollListGpu::slide(std::string_view axis, double place) {
  Tweens::to(motion_, scrollContent, {{axis, place}});
}

void KineticScrollListGpu::scrollBack() {
  const float now = _horz ? scrollContent->x : scrollContent->y;
  const float view = _horz ? _visibleArea.width : _visibleArea.height;
  const float first = _horz ? _visibleArea.x : _visibleArea.y;
  slide(_horz ? "x" : "y", now + view > first ? first : now + view * 0.5f);
}

void KineticScrollListGpu::scrollForward() {
  const float now = _horz ? scrollContent->x : scrollContent->y;
  const float view = _horz ? _visibleArea.width : _visibleArea.height;
  const float last = view - (_horz ? contentPosition.width : contentPosition.height);
  slide(_horz ? "x" : "y", now - view * 0.5f < last ? last : now - view * 0.5f);
}

void KineticScrollListGpu::scrollYTo(int y, bool instant) {
  if (!instant) return slide("y", -y);
  scrollContent->y = float(-y);
  if (disableOverScroll) clampDown(false);
}

void KineticScrollListGpu::scrollXTo(int x, bool instant, bool noOverScroll) {
  if (lastX() > 0) return;
  const float wanted = float(-x), inside = std::max(std::min(wanted, 0.f), lastX());
  if (instant)
    scrollContent->x = disableOverScroll ? inside : wanted;
  else
    slide("x", disableOverScroll || noOverScroll ? inside : wanted);
}

void KineticScrollListGpu::resize(int x, int y, int width, int height) {
  _visibleArea = {float(x), float(y), float(width), float(height)};
  setMask(_visibleArea);
}

void KineticScrollListGpu::refreshContent(int, int, int, int height) {
  _contentBounds.width = scrollContent->width();
  _contentBounds.height = float(height);
  if (disableOverScroll) clampDown(false);
}

void KineticScrollListGpu::stop() {
  setMask(nullptr);
  scope_.reset();
}

}  // namespace quennary
