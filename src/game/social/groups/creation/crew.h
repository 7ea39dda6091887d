#pragma once

#include <array>

#include "rules/groups.h"

namespace quennary {

/// The size of a new group and the ships that it asks for, which together never exceed the size.
struct GroupCrew {
  enum class Verdict { tooSmall, right, plenty };

  int size = 3, smallest = 2, largest = 7, recommended = 3;
  std::array<int, UnitClass::count> minimums{};
  /// A flexible crew grows to make room for a wanted ship, and gives up the most wanted class first when it
  /// shrinks. A fixed one gives up tanks, then supporters, then fighters.
  bool flexible = false;
  int ownClass = UnitClass::any;

  int freePlaces() const;
  Verdict verdict() const;
  /// Within its bounds; the minimums give way.
  void resize(int wanted);
  /// A raid has exactly the size of its difficulty.
  void setRaidDifficulty(int difficulty);
  void addUnit(int unitClass);
  void removeUnit(int unitClass);
};

}  // namespace quennary
