#pragma once

#include <algorithm>
#include <string_view>

// Which slots of a ship are open, and how many upgrades run at once.
namespace quennary {

/// The kinds of slot that the levels of a class open, one after the other and again for each size of ship.
constexpr std::string_view kLockedSlotKinds[] = {"secondary", "nuclear", "booster", "generator", "robot"};
constexpr int kLevelsPerSize = 5;
constexpr int kFreeUpgradeSlots = 2;

/// The class level that opens a position of a kind; 0 for one that is always open. The launcher's position is
/// the ship's size less one. Boosters, generators and robots get their first two positions together.
constexpr int slotUnlockLevel(std::string_view kind, int position) {
  const auto* const found = std::ranges::find(kLockedSlotKinds, kind);
  if (found == std::end(kLockedSlotKinds)) return 0;
  const int first = int(found - kLockedSlotKinds) + 1;
  const bool paired = kind != "secondary" && kind != "nuclear";
  if (position < 0 || position > (paired ? 3 : 2)) return 0;
  return first + kLevelsPerSize * (paired ? std::max(position - 1, 0) : position);
}

}  // namespace quennary
