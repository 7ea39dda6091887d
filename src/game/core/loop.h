#pragma once

#include "base/clock.h"
#include "base/signal.h"

namespace quennary {

/// A frame clock that can be stopped: it calls its listeners and tells them how long the last frame took. The
/// game has two, which live as long as it does: `Global::loop` for the interface, once for each frame, and
/// `Global::constloop` for the world, 60 times a second.
class Loop {
 public:
  explicit Loop(int targetFPS) : targetFPS(targetFPS) {}

  const int targetFPS;  ///< what the factor refers to; it does not change how often the loop runs

  void add(Scope& scope, std::function<void()> listener) { listeners_.connect(scope, std::move(listener)); }

  void start() { running_ = true; }
  void stop() { running_ = false; }
  bool running() const { return running_; }

  /// 1 at the target rate, 2 when a frame took twice as long.
  double frameRateFactor() const { return delta_ * targetFPS / 1000; }

  /// For whoever drives it. After a stop, the next call tells of the whole pause.
  void advance(double seconds) {
    passed_ += seconds * 1000;
    if (!running_) return;
    delta_ = std::exchange(passed_, 0);
    listeners_();
  }

  // No caller in the game.
  double deltaTime() const { return delta_; }  ///< milliseconds between the last two calls

 private:
  Signal<> listeners_;
  double delta_ = 0, passed_ = 0;
  bool running_ = true;
};

}  // namespace quennary
