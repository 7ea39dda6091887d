/*
 * Checks the texture writer and the atlas packer by undoing their work. Textures go through
 * writeTexture or addTexture, and unpacked decodes them so that pixels can be compared with the
 * source. The packer tests add named pictures, then use the frames of the packed atlas to rebuild
 * them or to look at the space round them. The byte layout is written out by hand in unpacked, so
 * a change of the format has to be made here too.
 */
#include "content/tool/atlas.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <webp/decode.h>

#include "content/tool/noise.h"
#include "content/tool/texture_file.h"

namespace quennary {
namespace {

/// A picture with an empty border, covered pixels, and light without cover.
Bitmap sample(int width, int height, uint32_t seed) {
  Bitmap bitmap(width, height);
  // The top quarter, the left fifth and the last column stay zero, which gives the packer
  // something to trim. Written bytes run from 3 to 252, so the covered part holds no zero that
  // could pass for border. A 1 by 1 picture leaves x no room and stays empty.
  for (int y = height / 4; y < height; ++y)
    for (int x = width / 5; x < width - 1; ++x)
      for (int i = 0; i < 4; ++i)
        bitmap.row(y)[x * 4 + i] = uint8_t(3 + cellHash(x / 3, y / 2, i, seed) % 250);
  return bitmap;
}

/// Reads a texture as the game does, except that nothing is checked.
Bitmap unpacked(const std::string& file) {
  const auto number = [&file](size_t at, int bytes) {
    // The file stores the lowest byte first, so this adds them from the last one down: the bytes
    // 34 12 (hexadecimal) give 0x1234.
    size_t value = 0;
    while (bytes-- > 0) value = value << 8 | uint8_t(file[at + size_t(bytes)]);
    return value;
  };
  Bitmap bitmap(int(number(9, 2)), int(number(11, 2)));
  // Strips are rounded up: 130 rows at 64 a strip make (130 + 63) / 64 = 3, the last with 2 rows.
  // The table at byte 15 has 8 bytes for each strip, its packed size first, and the packed strips
  // follow end to end.
  const int rows = int(number(7, 2)), strips = (bitmap.height + rows - 1) / rows;
  size_t at = 15 + size_t(strips) * 8;
  for (int i = 0; i < strips; ++i) {
    const size_t size = number(15 + size_t(i) * 8, 4);
    const size_t room = size_t(bitmap.width) * 4 * std::min(rows, bitmap.height - i * rows);
    EXPECT_TRUE(WebPDecodeRGBAInto(reinterpret_cast<const uint8_t*>(&file[at]), size, bitmap.row(i * rows),
                                   room, bitmap.width * 4));
    at += size;
  }
  EXPECT_EQ(at, file.size());
  return bitmap;
}

TEST(TextureFile, DrawnArtComesBackExactly) {
  const struct { int width, height; } sizes[] = {{1, 1}, {7, 64}, {130, 65}, {33, 200}};
  for (const auto& [width, height] : sizes) {
    const Bitmap bitmap = sample(width, height, 5), back = unpacked(writeTexture(bitmap, Art::drawn));
    EXPECT_EQ(back.width, width);
    EXPECT_EQ(back.height, height);
    EXPECT_EQ(back.bytes, bitmap.bytes) << width << " by " << height;
  }
}

TEST(TextureFile, RenderedArtIsSmallerAndLooksTheSame) {
  Bitmap soft(256, 128);
  for (int y = 20; y < soft.height; ++y)
    for (int x = 0; x < soft.width; ++x)
      for (int i = 0; i < 4; ++i)
        soft.row(y)[4 * x + i] = uint8_t(x / 2 + y / 2 + int(cellHash(x, y, i, 7) % 5));
  const std::string exact = writeTexture(soft, Art::drawn), lossy = writeTexture(soft, Art::rendered);
  EXPECT_LT(lossy.size(), exact.size() / 2);
  const Bitmap back = unpacked(lossy);
  for (size_t i = 0; i < soft.bytes.size(); ++i) ASSERT_NEAR(soft.bytes[i], back.bytes[i], 16) << i;
}

TEST(TextureFile, SmallDevicesGetHalfThePixelsEachWay) {
  Bitmap bitmap(8, 4);
  // Sets the cover at x 0 and 2 of row 0 and at x 1 and 3 of row 1. Each of the two left blocks of
  // 2 by 2 then has two pixels of 200 and two of 0, which average 100. Byte 11 below is the cover
  // of the third small pixel, which comes from the empty right half.
  for (int x = 0; x < 4; ++x) bitmap.row(x % 2)[4 * x + 3] = 200;
  Results results;
  addTexture(results, "ui/textures/menu.atf", bitmap, Art::drawn);
  ASSERT_EQ(results.files.size(), 2u);
  EXPECT_EQ(results.files[1].path, "ui/textures/c_menu.atf");
  const Bitmap small = unpacked(results.files[1].bytes);
  EXPECT_EQ(small.width, 4);
  EXPECT_EQ(small.row(0)[3], 100);
  EXPECT_EQ(small.row(0)[11], 0);
}

TEST(AtlasPacker, EveryPictureCanBeCutOutAgain) {
  AtlasPacker packer;
  std::vector<std::pair<std::string, Bitmap>> pictures;
  // Names are added from ship_59 down to ship_00, so sorted frames can't come from the order of
  // adding.
  for (int i = 0; i < 60; ++i)
    pictures.emplace_back(fmt::format("ship_{:02}", 59 - i),
                          sample(9 + i * 5 % 70, 11 + i * 7 % 50, uint32_t(i)));
  pictures.emplace_back("ship_empty", Bitmap(20, 30));
  for (const auto& [name, picture] : pictures) packer.add(name, picture);
  const Atlas atlas = packer.pack("ships");

  EXPECT_TRUE(std::is_sorted(atlas.frames.begin(), atlas.frames.end(),
                             [](const AtlasFrame& a, const AtlasFrame& b) { return a.name < b.name; }));
  std::vector<int> owner(size_t(atlas.image.width) * atlas.image.height, -1);
  for (size_t i = 0; i < atlas.frames.size(); ++i) {
    const AtlasFrame& frame = atlas.frames[i];
    const auto found = std::find_if(pictures.begin(), pictures.end(),
                                    [&](const auto& picture) { return picture.first == frame.name; });
    ASSERT_NE(found, pictures.end());
    // A frameWidth or frameHeight of 0 means that nothing was cut off there. Otherwise frameX is
    // negative here: with 4 empty columns cut at the left it is -4, and x 0 goes back to column 4.
    Bitmap whole(frame.frameWidth ? frame.frameWidth : frame.width,
                 frame.frameHeight ? frame.frameHeight : frame.height);
    for (int y = 0; y < frame.height; ++y)
      for (int x = 0; x < frame.width; ++x) {
        const uint8_t* from = atlas.image.row(frame.y + y) + (frame.x + x) * 4;
        std::copy(from, from + 4, whole.row(y - frame.frameY) + (x - frame.frameX) * 4);
        // Neighbours would shine through at the edges of a stretched picture.
        for (int v = -1; v <= 1; ++v)
          for (int u = -1; u <= 1; ++u) {
            // Each frame claims its pixels and a ring of one round them. Rings may not overlap, so
            // at least two pixels lie between two frames.
            int& who = owner[size_t(frame.y + y + v) * atlas.image.width + frame.x + x + u];
            EXPECT_TRUE(who == -1 || who == int(i)) << frame.name;
            who = int(i);
          }
      }
    EXPECT_EQ(whole.bytes, found->second.bytes) << frame.name;
    EXPECT_EQ(frame.y / atlas.pageRows, (frame.y + frame.height - 1) / atlas.pageRows) << frame.name;
  }
  // The white point is the corner where four pixels meet. All four must be opaque white, or a
  // sample blended there would be tinted.
  for (int v = -1; v <= 0; ++v)
    for (int u = -1; u <= 0; ++u)
      EXPECT_EQ(
          *reinterpret_cast<const uint32_t*>(atlas.image.row(atlas.whiteY + v) + (atlas.whiteX + u) * 4),
          0xFFFFFFFFu);
}

TEST(AtlasPacker, RepeatsTheBorderOfPartsThatJoinOthers) {
  AtlasPacker packer;
  Bitmap red(6, 5);
  for (size_t i = 0; i < red.bytes.size(); i += 4) red.bytes[i] = red.bytes[i + 3] = 200;
  packer.add("panel", red, AtlasPacker::Edges::whole);
  const Atlas atlas = packer.pack("panels");
  const AtlasFrame& frame = atlas.frames.at(0);
  EXPECT_EQ(frame.width, 6);
  for (const auto& [x, y] : {std::pair(frame.x - 1, frame.y - 1), {frame.x + 6, frame.y + 5}})
    EXPECT_EQ(atlas.image.row(y)[x * 4], 200);
}

TEST(AtlasPacker, NeighboursOfSuchPartsStayApartWithHalfThePixels) {
  AtlasPacker packer;
  for (int i = 0; i < 20; ++i) {
    Bitmap plain(5 + i % 4, 4 + i % 3);
    // One value fills a picture and tells it from its neighbours. Names of two digits sort like i,
    // so frame i below is picture i, and the odd ones have whole edges.
    std::ranges::fill(plain.bytes, uint8_t(100 + i));
    packer.add(fmt::format("{:02}", i), plain,
               i % 2 ? AtlasPacker::Edges::whole : AtlasPacker::Edges::trimmed);
  }
  const Atlas atlas = packer.pack("panels");
  for (size_t i = 1; i < atlas.frames.size(); i += 2) {
    // With x 7 and width 5 the frame covers 7 to 11, and the loop below checks the whole pairs
    // from 6 to 13.
    const AtlasFrame& frame = atlas.frames[i];
    // A pixel of the copy stands for two in a row, and those next to the edge are mixed in.
    for (int y = (frame.y - 1) / 2 * 2; y < (frame.y + frame.height + 2) / 2 * 2; ++y)
      for (int x = (frame.x - 1) / 2 * 2; x < (frame.x + frame.width + 2) / 2 * 2; ++x)
        EXPECT_EQ(atlas.image.row(y)[x * 4], 100 + int(i)) << frame.name;
  }
}

TEST(AtlasPacker, WhatHangsOverTheEdgeIsKeptBesideTheFrame) {
  // The expected frameX is overhang minus left: 4 - 1 = 3, 4 - 6 = -2 and 4 - 0 = 4. Both sides
  // lose the overhang, so the frame counts as 30 - 2 * 4 = 22 wide.
  const struct { int overhang, left, frameX; } cases[] = {{4, 1, 3}, {4, 6, -2}, {4, 0, 4}};
  for (const auto& [overhang, left, frameX] : cases) {
    Bitmap wing(30, 20);
    std::fill(wing.row(0) + left * 4, wing.row(0) + 30 * 4, uint8_t(200));
    // With left 0 the first and last rows are both full and nothing can be trimmed, yet frameWidth
    // must still be 22 and not 0.
    std::fill(wing.row(19), wing.row(19) + 30 * 4, left ? uint8_t(0) : uint8_t(200));
    AtlasPacker packer;
    packer.add("wing", wing, AtlasPacker::Edges::trimmed, overhang);
    const AtlasFrame frame = packer.pack("wings").frames.at(0);
    EXPECT_EQ(frame.frameX, frameX) << left;
    EXPECT_EQ(frame.frameWidth, 22) << left;
    EXPECT_EQ(frame.width, 30 - left);
  }
}

TEST(AtlasPacker, RefusesWhatCannotBeRight) {
  AtlasPacker large, twice;
  // Five of these have 18000 pixels, more than the 16384 of a square of 128.
  for (int i = 0; i < 5; ++i) large.add(std::to_string(i), sample(60, 60, 1), AtlasPacker::Edges::whole);
  EXPECT_THROW(large.pack("large", 128), std::runtime_error);
  twice.add("same", Bitmap(3, 3));
  twice.add("same", Bitmap(3, 3));
  EXPECT_THROW(twice.pack("twice"), std::runtime_error);
}

}  // namespace
}  // namespace quennary
