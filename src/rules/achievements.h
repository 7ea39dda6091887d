#pragma once

#include <string_view>

namespace quennary {

/// The solar that completes an achievement at once.
inline constexpr int kAchievementSkipCost = 850;

/// The steps of the tutorial are achievements too; they are told from the others by their names.
constexpr bool isTutorialGoal(std::string_view name) {
  return name.starts_with("tutorial_") || name.starts_with("t_");
}

}  // namespace quennary
