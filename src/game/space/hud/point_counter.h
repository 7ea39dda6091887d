#pragma once

#include <functional>

#include "base/scope.h"

namespace quennary {

/// Points as a bar shows them: they count up to what the player has. On the way they reach the next level,
/// which is told at that moment.
class PointCounter {
 public:
  struct Level {
    int number, begins, ends;  ///< a last level ends where it begins
  };
  explicit PointCounter(std::function<void()> changed, std::function<void()> risen = {})
      : changed_(std::move(changed)), risen_(std::move(risen)) {}

  int points() const { return points_; }
  const Level& level() const { return level_; }

  /// At once.
  void set(int points, const Level& level = {});
  void countTo(int points, const Level& level = {});

 private:
  const std::function<void()> changed_, risen_;
  int points_ = 0;
  Level level_{};
  Scope counting_;
};

}  // namespace quennary
