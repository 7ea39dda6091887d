#include "game/space/objects/area_layout.h"

#include <gtest/gtest.h>

#include <cmath>

namespace quennary {
namespace {

TEST(AreaLayout, BeltsLineTheirRimFirstAndStayInsideIt) {
  Random chance(3);
  const AsteroidsInfoGenerator places(3000, 2000, 100, chance);
  EXPECT_EQ(places.length() - places.circleLength(), 1092u);

  const auto reach = [](const AsteroidInfo& rock) { return std::hypot(rock.x / 1500, rock.y / 1000); };
  const auto few = layOutBelt(3000, 2000, 40, chance), all = layOutBelt(3000, 2000, 5000, chance);
  ASSERT_EQ(few.size(), 40u);
  for (const AsteroidInfo& rock : few) EXPECT_GT(reach(rock), 0.85);
  EXPECT_GT(all.size(), 400u);
  for (const AsteroidInfo& rock : all) EXPECT_LT(reach(rock), 1.15);
}

TEST(AreaLayout, ATinyOrAbsurdBeltIsEmptyAndSpoilsNoOther) {
  Random chance;
  for (const double size : {54.0, 0.0, -500.0, 1e12, std::nan("")})
    EXPECT_TRUE(layOutBelt(size, 400, 10, chance).empty()) << size;
  EXPECT_EQ(layOutBelt(1500, 700, 10, chance).size(), 10u);
}

TEST(AreaLayout, CloudsAreAsThickAsTheirEllipse) {
  const auto discs = layOutClouds(3000, 1000, 4);
  const float expected[][2] = {{-900, 400}, {-300, 490}, {300, 490}, {900, 400}};
  ASSERT_EQ(discs.size(), 4u);
  for (size_t i = 0; i < discs.size(); ++i) {
    EXPECT_NEAR(discs[i].centre.x, expected[i][0], 1);
    EXPECT_NEAR(discs[i].radius, expected[i][1], 1);
  }
  EXPECT_NEAR(layOutClouds(1000, 3000, 4)[0].centre.y, -900, 1);
}

}  // namespace
}  // namespace quennary
