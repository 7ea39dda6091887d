#include "game/world/camera.h"

#include <algorithm>
#include <cmath>

#include "display/motion.h"
#include "display/stage.h"

namespace quennary {
namespace {

constexpr float kScales[] = {1.2f, 1.1f, 1, 0.85f, 0.54f};
constexpr float kSmallestStep = 0.1f;

float scaleOf(int step) { return kScales[std::clamp(step, 0, int(std::size(kScales)) - 1)]; }

}  // namespace

Camera::Camera(FrameClock& motion, std::shared_ptr<Container> scene)
    : motion_(motion), scene_(std::move(scene)) {}

void Camera::move(float dx, float dy) {
  if (frozen_) return;
  if (std::abs(dx) > kSmallestStep) position.x += dx;
  if (std::abs(dy) > kSmallestStep) position.y += dy;
}

void Camera::zoomStep(int step) {
  scope_.reset();
  scale_ = scaleOf(step);
}

void Camera::tweenZoomStep(int step, double seconds) {
  scope_.reset();
  motion_.tween(scope_, seconds).to(scale_, scaleOf(step)).ease(Ease::quadInOut);
}

void Camera::update() {
  const Stage* stage = scene_->stage();
  if (!stage) return;
  scene_->pivotX = position.x;
  scene_->pivotY = position.y;
  scene_->setScale(scale_);
  scene_->moveTo(stage->stageWidth() / 2, stage->stageHeight() / 2);
}

}  // namespace quennary
