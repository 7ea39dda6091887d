/*
 * Checks how an ImageAnimation turns through a circle of 96 frames: the way and time of a turn,
 * the drawing for each heading and the replacement of a running turn. Time passes only through
 * advance(), so the results don't depend on a clock.
 */
#include <gtest/gtest.h>

#include "display/engine.h"
#include "game/space/displays/image_animation.h"

using namespace quennary;

TEST(ImageAnimations, TurnTheShorterWayAtTheirRate) {
  // From 10 to 90 the way down is 16 frames, shorter than 80 up, and takes 16 / 80 = 0.2 seconds
  // with 2 in the middle. Half a circle is a tie and follows the sign of the difference, so both
  // directions pass 24.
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

TEST(ImageAnimations, MirrorHalfATurnForTheOtherHalf) {
  Engine engine{{.headless = true}};
  FrameClip::Frames drawings;  // up, right and down
  for (int i = 0; i < 3; ++i) drawings.push_back(Texture::whole(Picture(8, 8)));
  ImageAnimation ship(96);
  ship.setScale(2);
  ship.setFrames(std::make_shared<const FrameClip::Frames>(drawings), true);
  // A frame is 3.75 degrees. Frame 52 takes the drawing of the nearest quarter, 48, which is the
  // mirrored right one, and turns it by 4 * 3.75 = 15 degrees. Mirroring must keep the scale of 2.
  const struct {
    double frame;
    size_t drawing;
    float scaleX, degrees;
  } headings[] = {{0, 1, 2, 0},    {24, 2, 2, 0}, {48, 1, -2, 0},
                  {52, 1, -2, 15}, {72, 0, 2, 0}, {92, 1, 2, -15}};
  for (const auto& [frame, drawing, scaleX, degrees] : headings) {
    SCOPED_TRACE(frame);
    ship.setCurrentFrame(frame);
    EXPECT_EQ(ship.texture(), drawings[drawing]);
    EXPECT_EQ(ship.scaleX, scaleX);
    EXPECT_NEAR(ship.rotation * 180 / M_PI, degrees, 1e-3);
  }
}

TEST(ImageAnimations, KeepUpWithAPointerThatSteersInEveryFrame) {
  ImageAnimation ship(96);
  ship.framerate = 80;
  ship.equation = Ease::quadInOut;
  ship.playTo(10, [] { FAIL() << "a replaced turn has finished"; });
  for (int frame = 0; frame < 40; ++frame) {
    // Each call replaces the turn. If the easing began at rest every time, the first step would
    // cover only about 0.09 of the 40 frames, and the ship would lag far behind.
    ship.playTo(40 + frame % 2);
    ship.advance(1.0 / 60);
  }
  EXPECT_NEAR(ship.currentFrame(), 40.5, 1);
}
