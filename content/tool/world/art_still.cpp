/*
 * Turns single recipe lines into hulls, stones, belts, planets, skies and clouds. Each function
 * reads its settings, draws, and hands over one picture through Sheet::add() or a row through
 * Sheet::frames(). add() applies far= by itself and frames() does not, so the frame drawings call
 * sunk() on their own; skies go straight to the atlas without it.
 */
#include "content/tool/noise.h"
#include "content/tool/world/drawings.h"
#include "content/tool/world/hull.h"
#include "content/tool/world/paint.h"
#include "content/tool/world/planet.h"
#include "content/tool/world/rock.h"
#include "content/tool/world/sky.h"

namespace quennary {
namespace {

/// Light that gathers in something until it bursts.
void charge(Picture& picture, Vec3 colour, float t) {
  // Squaring t holds the light back at first: halfway the strength is 0.325, at the end 1.3.
  const float half = float(picture.width()) / 2, strength = 1.3f * t * t;
  for (int y = 0; y < picture.height(); ++y)
    for (int x = 0; x < picture.width(); ++x) {
      const Vec2 p{(float(x) + 0.5f) / half - 1, (float(y) + 0.5f) / half - 1};
      const float rays = 0.7f + 0.3f * std::cos(std::atan2(p.y, p.x) * 8 + t * 3);
      // The factor in the exponent falls from 9 to 4 as t goes to 1, so the glow widens. The
      // smooth step brings it to 0 at distance 1, so that it ends in a circle.
      picture.shine(
          x, y,
          burning(colour, strength * rays * std::exp(-dot(p, p) * (9 - 5 * t)) * smooth(1, 0.7f, length(p))));
    }
}

}  // namespace

void drawHullLine(const RecipeLine& line, Sheet& sheet) {
  const Hull hull = buildHull(modelOf(sheet.plan, line));
  HullView view;
  view.scale = line.number("scale", 1);
  view.width = line.whole("width");
  view.height = line.whole("height");
  view.glow = line.number("glow", 1);
  view.heading = line.number("heading") * kPi / 180;
  const float turn = line.number("turn", 360) * kPi / 180;
  const int count = line.whole("frames", 1);
  if (count == 1) return sheet.add(line, drawHull(hull, view));
  sheet.frames(line, count, [&](int i) {
    HullView turned = view;
    turned.rays = kMovingRays;
    // Dividing by count leaves out the end position: 8 frames over 360 degrees stop at 315, and a
    // loop does not show one heading twice.
    turned.heading += turn * float(i) / float(count);
    Picture picture = sunk(line, drawHull(hull, turned));
    // Added after sunk(), so the haze does not dim this light. i + 1 gives the last frame t = 1.
    if (line.has("charge")) charge(picture, shownColour(line.rgb("charge", 0)), float(i + 1) / float(count));
    return picture;
  });
}

void drawRockLine(const RecipeLine& line, Sheet& sheet) {
  const Rock rock(rockStyle(line));
  const int size = line.whole("size", 128), count = line.whole("frames", 1);
  const float radius = line.number("radius", float(size) * 0.37f), start = line.number("turn") * kPi / 180;
  if (count == 1) return sheet.add(line, rock.draw(start, size, radius, 4));
  sheet.frames(line, count, [&](int i) {
    return sunk(line, rock.draw(start + 2 * kPi * float(i) / float(count), size, radius));
  });
}

void drawBeltLine(const RecipeLine& line, Sheet& sheet) {
  const Rock rock(rockStyle(line));
  const int width = line.whole("size", 800), height = line.whole("height", 200);
  const float spread = line.number("spread", 0.13f), largest = line.number("largest", 0.10f);
  Picture picture = line.has("gas") ? drawCloud(line, width, height) : Picture(width, height);
  SeededRandom chance(uint32_t(line.whole("seed", 1)));
  for (int i = 0; i < line.whole("count", 60); ++i) {
    const float along = chance.next(), thick = std::sin(kPi * along), small = chance.next();
    // The fourth power keeps most stones small: mid-belt, with height 200 and largest 0.10, small
    // = 0.5 gives 2 + 18 * 0.0625 = 3.125. Towards both ends thick falls to 0, so stones shrink to
    // 2 and close in on the centre line.
    const float radius = mix(2, float(height) * largest, squared(squared(small)) * thick);
    const int side = int(radius * 2.9f) + 4;
    const int x = int(along * float(width)) - side / 2;
    const int y =
        int(float(height) * (0.5f + spread * std::clamp(chance.normal(), -2.f, 2.f) * thick)) - side / 2;
    picture.draw(rock.draw(chance.next() * 6, side, radius, 2), x, y);
  }
  sheet.add(line, std::move(picture));
}

void drawPlanetLine(const RecipeLine& line, Sheet& sheet) {
  const int size = line.whole("size", 512);
  sheet.add(line, drawPlanet(line, size, line.number("radius", float(size) * 0.42f)));
}

void drawSkyLine(const RecipeLine& line, Sheet& sheet) {
  const int width = line.whole("size", 512), height = line.whole("height", width);
  const int rows = line.whole("rows", height);
  Bitmap sky = toBitmap(drawSky(line, width, height), true);
  if (rows >= height)
    return sheet.atlas.add(std::string(line.word(1)), std::move(sky), AtlasPacker::Edges::whole);
  // The last piece may be lower: height 1000 with rows 300 gives 300, 300, 300 and 100. Rows must
  // be above 0, as top moves on by it.
  for (int top = 0; top < height; top += rows) {
    Bitmap piece(width, std::min(rows, height - top));
    std::copy_n(sky.row(top), piece.bytes.size(), piece.row(0));
    sheet.atlas.add(fmt::format("{}_{:04}", line.word(1), top / rows), std::move(piece),
                    AtlasPacker::Edges::whole);
  }
}

void drawCloudLine(const RecipeLine& line, Sheet& sheet) {
  const int width = line.whole("size", 512);
  sheet.add(line, drawCloud(line, width, line.whole("height", width)));
}

}  // namespace quennary
