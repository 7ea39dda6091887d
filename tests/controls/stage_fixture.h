#pragma once

#include <gtest/gtest.h>

#include "display/stage.h"

namespace quennary {

/// A stage that is driven by hand: fingers, keys and time.
class OnStage : public testing::Test {
 protected:
  using Phase = PointerInput::Phase;

  /// Lets time pass in frames of a sixtieth of a second, laying out after each as the game does.
  void pass(double seconds) {
    for (double gone = 0; gone < seconds - 1e-9; gone += kFrame) {
      stage->advance(kFrame);
      stage->settle();
    }
  }
  void touch(Phase phase, Point place, int finger = 1) {
    stage->handle(PointerInput{finger, phase, place.x, place.y});
  }
  void tap(Point place) {
    touch(Phase::began, place);
    pass(kFrame);
    touch(Phase::ended, place);
    pass(kFrame);
  }
  void tap(const DisplayObject& object) { tap(object.boundsIn(nullptr).centre()); }
  /// Moves a finger that far with each frame, and leaves it there.
  void pull(Point from, Point by, int frames, int finger = 1) {
    touch(Phase::began, from, finger);
    for (int i = 1; i <= frames; ++i) {
      touch(Phase::moved, from + by * float(i), finger);
      pass(kFrame);
    }
  }
  void press(Key key, bool shift = false) {
    stage->handle(KeyInput{.key = key, .shift = shift});
    stage->handle(KeyInput{.key = key, .down = false, .shift = shift});
    pass(kFrame);
  }

  static constexpr double kFrame = 1 / 60.0;
  std::shared_ptr<Stage> stage = make<Stage>(1000.f, 700.f);
  Scope scope;
};

}  // namespace quennary
