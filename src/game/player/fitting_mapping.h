#pragma once

#include <span>
#include <string_view>
#include <vector>

namespace quennary {

/// Which slots a ship has, and the levels that open them. A ship's class is upgraded from 1 to 5 for small
/// ships, from 6 to 10 for medium and from 11 to 15 for large ones, and each level opens one kind of slot.
struct FittingMapping {
  /// The kind of each slot by its number; 0 is no slot. The weapon of slot 1 fits as "weapon".
  static constexpr std::string_view MAPPING[] = {
      "",        "primary", "secondary", "device",  "",        "",        "repair",  "nuclear", "nuclear",
      "nuclear", "nuclear", "booster",   "booster", "booster", "booster", "booster", "booster", "nuclear",
      "nuclear", "nuclear", "nuclear",   "nuclear", "nuclear", "nuclear", "booster", "nuclear", "nuclear"};
  static constexpr int kSlots = int(std::size(MAPPING));

  /// What each level of a ship adds to its cargo space.
  static constexpr int CARGO_LEVEL_UPGRADE[] = {0, 50, 50, 50, 50, 50};
  /// What all levels up to this one add together.
  static int getAbsoluteCargoLevelBonus(int level);

  /// The slots of a kind, in order.
  static std::vector<int> getSlotList(std::string_view kind);
  /// The kinds that a ship of this size opens one after the other; -1 and 0 stand for the starter ship.
  static std::span<const std::string_view> getSlotTypesForSize(int size);
  /// The ship level that opens a kind, -1 if the ship never has it.
  static int getLockLevel(int size, std::string_view kind);
  /// The class level that opens a kind; 0 for kinds that are always open. "secondary" and "nuclear" count the
  /// sizes from 0, the others from 1.
  static int getIndexLockLevel(std::string_view kind, int index);
};

}  // namespace quennary
