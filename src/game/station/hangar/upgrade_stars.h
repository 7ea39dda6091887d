#pragma once

#include <string_view>
#include <vector>

#include "controls/layout_group.h"

namespace quennary {

/// How far something has been upgraded, as stars in one row: a star for each level, and when the row is full,
/// the stars of the next tier take the places of the last one's from the left.
struct UpgradeStars {
  int level = 0, highest = 0;
  int row = 3;             ///< stars in it; ships have five
  int size = 0;            ///< 1 to 3 for what is made for one size of ships, whose stars have one colour
  bool upgrading = false;  ///< one star more then, which is blue

  /// Of an item type of the player's. Ships count by their class.
  static UpgradeStars of(int itemTypeId);
  /// "bronze", "silver", "gold" or "blue", from left to right.
  std::vector<std::string_view> colours() const;
  std::shared_ptr<LayoutGroup> picture(bool large, float gap) const;
};

}  // namespace quennary
