#pragma once

#include "display/image.h"
#include "display/motion.h"
#include "game/core/angles.h"

namespace quennary {

/// Rays that turn behind a splash, in one colour. For layouts it is a single point.
class SunRotator : public Container {
 public:
  explicit SunRotator(Rgb tint);
  Rect localBounds() const override { return {0, 0, 1, 1}; }

 private:
  void build(const std::vector<TexturePtr>& frames);
  Scope scope_;
};

/// Turns an object a little with each frame of Global::loop, until it leaves the stage.
class Rotator {
 public:
  enum Direction { CLOCKWISE = 1, COUNTER_CLOCKWISE = 2 };
  enum Unit { UNIT_RAD = 1, UNIT_DEGREE = 2 };

  explicit Rotator(const DisplayObjectPtr& target);
  Rotator(const Rotator&) = delete;
  Rotator& operator=(const Rotator&) = delete;

  void rotate(Unit unit, Direction direction = CLOCKWISE);
  void rotateByStep(double step, Direction direction = CLOCKWISE);
  void stop() { loop_.reset(); }
  bool isRunning() const { return !loop_.empty(); }

 private:
  std::weak_ptr<DisplayObject> target_;
  double step_ = 0;
  Scope loop_, removed_;
};

/// Turns an object at an even pace, in degrees a second, while a frame clock runs it.
class DisplayRotator : public Animated {
 public:
  DisplayRotator(double speed, const DisplayObjectPtr& target)
      : speed_(speed * MathUtils::DEG_TO_RAD), target_(target) {}
  void advance(double seconds) override {
    if (const DisplayObjectPtr target = target_.lock()) target->rotation += float(seconds * speed_);
  }
  DisplayObjectPtr target() const { return target_.lock(); }
  void dispose() { target_.reset(); }

 private:
  double speed_;
  std::weak_ptr<DisplayObject> target_;
};

}  // namespace quennary
