/*
 * Keeps a position, a zoom and a shake offset that callers change during a frame; update() then
 * writes them to the scene together and notes the area that isInside() tests. Tweened zooms share
 * one scope, so a new one replaces the last. A step_ of 0 or more ties the zoom to the table that
 * measure() refills when the layout changes, while -1 leaves it free.
 */
#include "game/space/world/camera.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "display/engine.h"
#include "game/core/device_size.h"
#include "game/core/global.h"
#include "game/windows/layout/resizer.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kScales[] = {1.2f, 1.1f, 1, 0.85f, 0.54f};
constexpr float kSmallestStep = 0.1f, kSmallestZoom = 0.0001f;
constexpr float kMargin = 200;  // around the screen, for what is about to come in
constexpr float kLargestWithMouse = 1.1f;

}  // namespace

Camera::Camera(Engine& engine, std::shared_ptr<Container> scene) : engine_(engine), scene_(std::move(scene)) {
  measure();
  engine.layout.connect(scope_, [this] {
    const float before = steps_[0];
    measure();
    // Only then, or each picture would begin the way to the new zoom anew.
    if (std::exchange(measured_, screen()) == screen() && steps_[0] == before) return;
    // The callback is copied first because tweenZoomValue(), called from inside it, replaces
    // again_ while it still runs.
    if (step_ >= 0)
      tweenZoomStep(step_, 0.5);
    else if (const CallbackPtr<> again = again_)
      (*again)();  // it may ask for another one
  });
}

Point Camera::screen() const { return {engine_.stage->stageWidth(), engine_.stage->stageHeight()}; }

// The inverse of zoomScale(): a scale of 0.25 gives a zoom of 2, and 1 / 2² is 0.25 again.
float Camera::scaleToZoom(float scale) { return std::sqrt(1 / scale); }

void Camera::measure() {
  float scale = Global::resizer ? Global::resizer->globalScale() : 1;
  if (!Device::current().touch) scale = std::min(scale, kLargestWithMouse);
  const int size = deviceSize();
  for (size_t step = 0; step < std::size(kScales); ++step) {
    // The smallest screens show a bit more of the world, the largest too.
    const float of = step == 2 && size == 1 ? 0.9f : kScales[step];
    // The 0.02 is added to the zoom, not to the scale, so it takes the view further away: a scale
    // of 1 gives 1.02, which shows things at about 0.96 of their size.
    steps_[step] = scaleToZoom(of * scale) + (size == 4 ? 0.02f : 0);
  }
}

float Camera::getZoomByStep(int step) const {
  return steps_[std::clamp(step, 0, int(std::size(kScales)) - 1)];
}

void Camera::setPosition(Point position) {
  moved_ = position - position_;
  position_ = position;
}

void Camera::move(float dx, float dy) {
  if (frozen_) return;
  // Each axis is judged alone: move(5, 0.05) goes 5 along x and leaves y.
  if (std::abs(dx) > kSmallestStep) {
    position_.x += dx;
    moved_.x = dx;
  }
  if (std::abs(dy) > kSmallestStep) {
    position_.y += dy;
    moved_.y = dy;
  }
}

void Camera::freeze() {
  frozen_ = true;
  moved_ = {};
}

void Camera::unfreeze(Point position) {
  if (std::exchange(frozen_, false)) setPosition(position);
}

void Camera::shake(Point direction, float distance, double seconds) {
  const float length = std::hypot(direction.x, direction.y);
  // The old swing must end before shake_ is set, or it would go on writing to it. A direction of
  // (3, 4) with a distance of 33 starts at (19.8, 26.4).
  shaking_.reset();
  shake_ = length > 0 ? direction * (distance / length) : Point{};
  engine_.motion.tween(shaking_, seconds).to(shake_.x, 0).to(shake_.y, 0).ease(Ease::elasticOut);
}

void Camera::zoomStep(int step) {
  if (step != step_) {
    zooming_.reset();
    zoom_ = getZoomByStep(step);
  }
  step_ = step;
}

void Camera::tweenZoom(float zoom, double seconds) {
  zooming_.reset();
  engine_.motion.tween(zooming_, seconds).to(zoom_, zoom).ease(Ease::quadInOut);
}

void Camera::tweenZoomStep(int step, double seconds) {
  if (getZoomByStep(step) == zoom_) return;
  tweenZoom(getZoomByStep(step), seconds);
  again_ = nullptr;
  step_ = step;
}

void Camera::tweenZoomValue(Scope& scope, float zoom, double seconds, std::function<void()> again) {
  again_ = std::make_shared<Callback<>>(scope, std::move(again));
  tweenZoomValue(zoom, seconds);
}

void Camera::tweenZoomValue(float zoom, double seconds) {
  // With -1, a change of layout calls again_ instead of going back to a step.
  step_ = -1;
  tweenZoom(zoom, seconds);
}

void Camera::zoomBy(float delta) {
  zoomDelta_ = std::abs(delta) > kSmallestZoom ? delta : 0;
  zoom_ += zoomDelta_;
}

void Camera::tweenZoomOffset(float offset, double seconds) {
  zoomOffset_ += offset;
  tweenZoom(zoom_ + offset, seconds);
}

Point Camera::projectToScreen(Point world) const { return (world - position_) * zoomScale() + centre(); }

Point Camera::projectToWorld(Point screen) const { return (screen - centre()) * (1 / zoomScale()) + view(); }

bool Camera::isInside(const Rect& area) const {
  // Touching edges count, so an area without a size is still found by its place.
  return area.x <= seen_.right() && area.right() >= seen_.x && area.y <= seen_.bottom() &&
         area.bottom() >= seen_.y;
}

void Camera::update() {
  zoomDelta_ = zoom_ - std::exchange(shownZoom_, zoom_);
  const Point middle = centre(), at = view();
  const float scale = zoomScale();
  scene_->pivotX = at.x;
  scene_->pivotY = at.y;
  scene_->setScale(scale);
  scene_->moveTo(middle.x, middle.y);
  // The margin is in screen pixels, so it covers more of the world from afar: 800 pixels at a
  // scale of 0.25 reach 600 / 0.25 = 2400 to each side.
  seen_ = {position_.x - (middle.x + kMargin) / scale, position_.y - (middle.y + kMargin) / scale,
           (2 * middle.x + 2 * kMargin) / scale, (2 * middle.y + 2 * kMargin) / scale};
  // Cleared for the next frame, so moveDelta() must be read before this.
  moved_ = {};
}

}  // namespace quennary
