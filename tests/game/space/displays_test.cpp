#include <gtest/gtest.h>

#include "game/space/displays/image_animation.h"

using namespace quennary;

TEST(ImageAnimations, TurnTheShorterWayAtTheirRate) {
  const struct {
    double from, to, halfway, seconds;
  } turns[] = {{10, 90, 2, 0.2}, {95, 1, 0, 0.025}, {0, 48, 24, 0.6}, {48, 0, 24, 0.6}, {0, -24, 84, 0.3}};
  for (const auto& [from, to, halfway, seconds] : turns) {
    SCOPED_TRACE(testing::Message() << from << " to " << to);
    ImageAnimation ship(96);
    ship.framerate = 80;
    ship.equation = Ease::quadInOut;
    ship.setCurrentFrame(from);
    int finished = 0;
    ship.playTo(to, [&] { ++finished; });
    ship.advance(seconds / 2);
    EXPECT_NEAR(std::remainder(ship.currentFrame() - halfway, 96), 0, 1e-6);
    EXPECT_EQ(finished, 0);
    ship.advance(seconds);
    ship.advance(seconds);
    EXPECT_NEAR(std::remainder(ship.currentFrame() - to, 96), 0, 1e-6);
    EXPECT_EQ(finished, 1);
  }
}

TEST(ImageAnimations, KeepUpWithAPointerThatSteersInEveryFrame) {
  ImageAnimation ship(96);
  ship.framerate = 80;
  ship.equation = Ease::quadInOut;
  ship.playTo(10, [] { FAIL() << "a replaced turn has finished"; });
  for (int frame = 0; frame < 40; ++frame) {
    ship.playTo(40 + frame % 2);
    ship.advance(1.0 / 60);
  }
  EXPECT_NEAR(ship.currentFrame(), 40.5, 1);
}
