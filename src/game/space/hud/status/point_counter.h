#pragma once

#include <functional>

#include "base/scope.h"

namespace quennary {

/// Points as a bar shows them: every 25 ms they take a step towards what the player has, and they never count
/// down. When they pass the end of the shown level, the reported level takes its place.
class PointCounter {
 public:
  struct Level {
    int number, begins, ends;  ///< the last level ends where it begins
  };
  /// A step is `stepPart` of what is left to count, and at least 1.
  PointCounter(double stepPart, std::function<void()> changed, std::function<void()> risen = {})
      : stepPart_(stepPart), changed_(std::move(changed)), risen_(std::move(risen)) {}

  int points() const { return points_; }
  int target() const { return target_; }
  const Level& level() const { return level_; }

  /// Without counting.
  void set(int points, const Level& level = {});
  void countTo(int points, const Level& level = {});

 private:
  void step();
  /// The new level may also be reported after its points.
  bool risesNow() const;

  const double stepPart_;
  const std::function<void()> changed_, risen_;
  int points_ = 0, target_ = 0;
  Level level_{}, targetLevel_{};
  Scope counting_;
};

}  // namespace quennary
