#include <gtest/gtest.h>

#include "display/engine.h"
#include "game/space/displays/image_animation.h"
#include "game/space/displays/name_plates.h"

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

TEST(ImageAnimations, MirrorHalfATurnForTheOtherHalf) {
  Engine engine{{.headless = true}};
  FrameClip::Frames drawings;  // up, right and down
  for (int i = 0; i < 3; ++i) drawings.push_back(Texture::whole(Picture(8, 8)));
  ImageAnimation ship(96);
  ship.setScale(2);
  ship.setFrames(std::make_shared<const FrameClip::Frames>(drawings), true);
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
    ship.playTo(40 + frame % 2);
    ship.advance(1.0 / 60);
  }
  EXPECT_NEAR(ship.currentFrame(), 40.5, 1);
}

TEST(NamePlates, MakeRoomForThoseNearerToTheMiddle) {
  constexpr int kSide = 200, kWidth = 40, kHeight = 10;
  constexpr Rgb kColors[] = {0xFF0000, 0x00FF00, 0x0000FF};
  Engine engine{{.width = kSide, .height = kSide, .headless = true}};
  Renderer renderer;
  NamePlates layer;
  std::vector<std::shared_ptr<NamePlate>> plates;
  for (const Rgb color : kColors) {
    const auto plate = plates.emplace_back(make<NamePlate>());
    plate->area = {0, 0, kWidth, kHeight};
    plate->setScale(1.5f);
    plate->add(make<Quad>(float(kWidth), float(kHeight), color));
  }
  const auto twoSeconds = [&] {
    for (int frame = 0; frame < 120; ++frame) {
      renderer.begin(kSide, kSide);
      for (size_t i = 0; i < plates.size(); ++i) {
        plates[i]->advance(1.0 / 60);
        layer.take(*plates[i], {.matrix = {1, 0, 0, 1, 100 - 5 * float(i), 100}});
      }
      layer.draw(renderer, {});
      renderer.end();
    }
    return renderer.read();
  };
  const Picture picture = twoSeconds();
  for (const Rgb color : kColors) {
    int seen = 0, top = kSide;
    for (int y = 0; y < kSide; ++y)
      for (int x = 0; x < kSide; ++x) {
        const uint8_t* const pixel = picture.at(x, y);
        if ((Rgb(pixel[0]) << 16 | Rgb(pixel[1]) << 8 | pixel[2]) != color) continue;
        ++seen;
        top = std::min(top, y);
      }
    EXPECT_NEAR(seen, 1.5 * kWidth * 1.5 * kHeight, 61) << "all of it is seen";
    EXPECT_EQ(top == 100, color == kColors[0]) << top;
  }

  layer.covered = [](const Rect& place, float) { return place.bottom() > 140; };
  const Picture above = twoSeconds();
  EXPECT_GT(above.at(100, 125)[0] + above.at(100, 125)[1] + above.at(100, 125)[2], 200) << "one has room";
  EXPECT_LT(above.at(100, 145)[0] + above.at(100, 145)[1] + above.at(100, 145)[2], 20)
      << "one would be covered";
}

TEST(NamePlates, KeepTheirDistanceWhileShipsCircle) {
  constexpr int kSide = 200;
  constexpr float kReach = 10, kWidth = 40, kHeight = 10;
  Engine engine{{.width = kSide, .height = kSide, .headless = true}};
  Renderer renderer;
  NamePlates layer;
  const auto middle = make<NamePlate>(), circling = make<NamePlate>();
  middle->area = circling->area = {-kWidth / 2, 0, kWidth, kHeight};
  for (int frame = 0; frame < 240; ++frame) {
    const float angle = float(frame) / 10;
    const Point way{kReach * std::cos(angle), kReach * std::sin(angle)};
    renderer.begin(kSide, kSide);
    for (const auto& plate : {middle, circling}) plate->advance(1.0 / 60);
    layer.take(*middle, {.matrix = {1, 0, 0, 1, 100, 100}});
    layer.take(*circling, {.matrix = {1, 0, 0, 1, 100 + way.x, 100 + way.y}});
    layer.draw(renderer, {});
    renderer.end();
    if (frame >= 60) EXPECT_NEAR(way.y + circling->areaIn(*circling).y, kHeight + 3, 0.1) << frame;
  }
}
