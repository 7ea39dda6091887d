#include <gtest/gtest.h>

#include "game/station/hangar/upgrade_stars.h"

namespace quennary {
namespace {

TEST(UpgradeStars, FillARowAndThenTheNextTierTakesItsPlaces) {
  const auto row = [](const UpgradeStars& stars) {
    std::string letters;
    for (const std::string_view colour : stars.colours())
      letters += colour == "blue" ? '*' : char(std::toupper(colour[0]));
    return letters;
  };
  // Ships: bronze, silver and gold, five of each; a running upgrade adds a star to its tier.
  const auto ship = [&](int level, bool upgrading = false) {
    return row({.level = level, .highest = 15, .row = 5, .upgrading = upgrading});
  };
  EXPECT_EQ(ship(0), "");
  EXPECT_EQ(ship(3), "BBB");
  EXPECT_EQ(ship(7), "SSBBB");
  EXPECT_EQ(ship(12), "GGSSS");
  EXPECT_EQ(ship(15), "GGGGG");
  EXPECT_EQ(ship(0, true), "*");
  EXPECT_EQ(ship(5, true), "*BBBB");
  EXPECT_EQ(ship(7, true), "SS*BB");
  EXPECT_EQ(ship(10, true), "*SSSS");
  // What has few levels is golden at once; what is made for one size of ships keeps its colour.
  EXPECT_EQ(row({.level = 2, .highest = 3}), "GG");
  EXPECT_EQ(row({.level = 4, .highest = 9}), "SBB");
  EXPECT_EQ(row({.level = 4, .highest = 9, .size = 2}), "SSS");
}

}  // namespace
}  // namespace quennary
