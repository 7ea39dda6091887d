#pragma once

#include <optional>

namespace quennary {

/// Points at the mission heads: at a new level's first, then at a finished mission's.
class RewardArrow {
 public:
  ~RewardArrow() { hide(); }

  /// Call it again and again. While a window is open, nothing is pointed at.
  void point();
  void hide();

 private:
  std::optional<bool> pointsAtLevel_;  // else at the mission
};

}  // namespace quennary
