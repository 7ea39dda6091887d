#include "game/social/groups/creation/crew.h"

#include <gtest/gtest.h>

namespace quennary {
namespace {

using Minimums = decltype(GroupCrew::minimums);

TEST(GroupCrew, WantedShipsGiveWayWhenItShrinks) {
  const struct {
    bool flexible;
    int from, to;
    Minimums before, after;
  } cases[] = {{false, 5, 3, {0, 2, 2, 1}, {0, 0, 2, 1}},
               {false, 8, 6, {0, 4, 3, 1}, {0, 2, 3, 1}},
               {true, 3, 2, {0, 1, 1, 1}, {0, 1, 1, 0}},
               {true, 8, 4, {0, 1, 5, 2}, {0, 1, 2, 1}}};
  for (const auto& one : cases) {
    GroupCrew crew{.size = one.from, .largest = 8, .minimums = one.before, .flexible = one.flexible};
    crew.resize(one.to);
    EXPECT_EQ(crew.minimums, one.after) << one.from << " to " << one.to;
  }
}

TEST(GroupCrew, AFlexibleOneGrowsButKeepsAPlaceForItsFounder) {
  for (const auto& [unitClass, most] : {std::pair{UnitClass::damage, 5}, {UnitClass::tank, 4}}) {
    GroupCrew crew{.largest = 5, .flexible = true, .ownClass = UnitClass::damage};
    for (int press = 0; press < 8; ++press) crew.addUnit(unitClass);
    EXPECT_EQ(crew.minimums[unitClass], most);
    EXPECT_EQ(crew.size, 5);
  }
}

}  // namespace
}  // namespace quennary
