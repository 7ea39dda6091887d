/*
 * Decodes sample files and compares single pixels, feeds the decoder data it must refuse, sends a
 * picture through PNG and back, and paints gradients. Pixels are four bytes, red, green, blue and
 * alpha, with the colours already multiplied by alpha; the expected values rely on that. Refusals
 * are checked twice, by the empty result and by the logged warning.
 */
#include <gtest/gtest.h>

#include <array>
#include <fstream>
#include <sstream>

#include "base/log.h"
#include "display/picture_brush.h"
#include "display/picture_file.h"

namespace quennary {
namespace {

std::string file(const char* name) {
  // The path is relative, so the tests must be started in the directory that holds tests/. A file
  // that cannot be opened gives an empty string, which then fails to decode under its name.
  std::ifstream stream(std::string("tests/display/pictures/") + name, std::ios::binary);
  std::ostringstream bytes;
  bytes << stream.rdbuf();
  return bytes.str();
}

using Pixel = std::array<int, 4>;
Pixel at(const Picture& picture, int x, int y) {
  const uint8_t* const pixel = picture.at(x, y);
  return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

void expectNear(const Pixel& got, const Pixel& wanted, int off, const std::string& where) {
  for (size_t i = 0; i < 4; ++i) EXPECT_NEAR(got[i], wanted[i], off) << where << ", part " << i;
}

TEST(PictureFile, ReadsAllKinds) {
  // All show three stripes; the lower half is half transparent where the kind allows it.
  const Pixel black{0, 0, 0, 255}, grey{127, 127, 127, 255}, white{254, 254, 254, 255};
  const Pixel red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255};
  struct Case {
    const char* name;
    std::array<Pixel, 3> stripes;
    int off;
    bool clear;
  };
  // The allowed error is 0 or 1 for the lossless files and 12 for JPEG, which loses detail. One
  // bit has no grey, so the middle stripe of the first file is black.
  const Case cases[] = {
      {"gray-1.png", {black, black, {255, 255, 255, 255}}, 0, false},
      {"gray-16-interlaced.png", {black, grey, white}, 1, false},
      {"gray-alpha-8.png", {black, grey, white}, 1, true},
      {"palette-4.png", {red, green, blue}, 0, true},
      {"colour-8-interlaced.png", {red, green, blue}, 0, false},
      {"alpha-8.png", {red, green, blue}, 0, true},
      {"alpha-16-interlaced.png", {red, green, blue}, 1, true},
      {"gray.jpg", {black, grey, white}, 12, false},
      {"colour.jpg", {red, green, blue}, 12, false},
      {"progressive.jpg", {red, green, blue}, 12, false},
      {"inks.jpg", {red, green, blue}, 12, false},
      {"alpha.webp", {red, green, blue}, 0, true},
  };
  for (const Case& each : cases) {
    const std::string bytes = file(each.name);
    const auto picture = decodePicture(bytes, each.name);
    ASSERT_TRUE(picture) << each.name;
    for (int stripe = 0; stripe < 3; ++stripe) {
      // The middle of each stripe, at 1, 3 and 5 sixths of the width, away from the borders where
      // JPEG blurs.
      const int x = (2 * stripe + 1) * picture->width / 6;
      const Pixel& full = each.stripes[size_t(stripe)];
      expectNear(at(*picture, x, 0), full, each.off, each.name);
      // Half transparent means that all four parts are scaled by 128 / 255, rounded: 255 becomes
      // 128 and 127 becomes 64.
      Pixel half = full;
      if (each.clear)
        for (int& part : half) part = (part * 128 + 127) / 255;
      expectNear(at(*picture, x, picture->height - 1), half, each.off + 1, each.name);
    }
    // A name of its own, so that the warning found in the log belongs to this case. Half a file
    // must give nothing, not half a picture.
    const std::string broken = "half of " + std::string(each.name);
    EXPECT_FALSE(decodePicture(std::string_view(bytes).substr(0, bytes.size() / 2), broken));
    EXPECT_TRUE(logged(Level::warning, broken));
  }
}

TEST(PictureFile, RefusesWhatIsNoPictureOrTooLarge) {
  // Nothing, some text, the mere beginning of a PNG, and a valid PNG that is one pixel wider than
  // the limit of 8192.
  for (const auto& bytes : {std::string(), std::string("<html>not found</html>"), std::string("\x89PNG\r\n"),
                            encodePng(Picture(kLongestPictureSide + 1, 1))})
    EXPECT_FALSE(decodePicture(bytes, "test")) << bytes.size();
  EXPECT_TRUE(logged(Level::warning, "8193 x 1 pixels are too many"));
}

TEST(PictureFile, WritesWhatItReads) {
  Picture picture(3, 2);
  // No colour is above its alpha. PNG stores colours undivided by transparency, so 64 at alpha 128
  // is written as about 128 and must come back as 64; alpha 0 must not lead to a division.
  const Pixel pixels[6] = {{255, 0, 0, 255}, {64, 32, 0, 128}, {0, 0, 0, 0},
                           {1, 2, 3, 255},   {10, 10, 10, 10}, {0, 0, 0, 90}};
  for (int i = 0; i < 6; ++i)
    for (int part = 0; part < 4; ++part) picture.at(i % 3, i / 3)[part] = uint8_t(pixels[i][size_t(part)]);
  const auto again = decodePicture(encodePng(picture), "again");
  ASSERT_TRUE(again);
  EXPECT_EQ(again->pixels, picture.pixels);
}

TEST(PictureBrush, ColoursFromTheCentreOutwards) {
  Picture disc(100, 21);
  const Point edge{0, 10.5f};
  PictureBrush brush(disc);
  // The last stop lies before the one ahead of it and counts as being at 0.6 too, which makes a
  // hard edge there. Column 45 is about 0.455 of the radius out, between the two green stops;
  // column 75 is beyond the last stop and keeps its red.
  brush.radial(edge, 100, {{0, 0xFF0000}, {0.3f, 0x188A1A}, {0.6f, 0x188A1A}, {0.5f, 0xFF0000}});
  expectNear(at(disc, 45, 10), {24, 138, 26, 255}, 6, "best range");
  expectNear(at(disc, 75, 10), {255, 0, 0, 255}, 6, "stops that go back end where they meet");
  // A single stop gives one colour everywhere: half of 128 adds 64 to the green, and red stays at
  // 255.
  brush.linear({}, {1, 0}, {{0, 0x008000, 0.5f}}, PictureBrush::Mix::add);
  expectNear(at(disc, 75, 10), {255, 64, 0, 255}, 6, "light on top");
}

}  // namespace
}  // namespace quennary
