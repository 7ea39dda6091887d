#include "content/tool/world/drawings.h"
#include "content/tool/world/hull.h"
#include "content/tool/world/planet.h"
#include "content/tool/world/rock.h"
#include "content/tool/world/sky.h"

namespace quennary {

void drawHullLine(const RecipeLine& line, Sheet& sheet) {
  const Hull hull = buildHull(modelOf(sheet.plan, line));
  HullView view;
  view.scale = line.number("scale", 1);
  view.width = line.whole("width");
  view.height = line.whole("height");
  view.glow = line.number("glow", 1);
  view.heading = line.number("heading") * kPi / 180;
  const int count = line.whole("frames", 1);
  if (count == 1) return sheet.add(line, drawHull(hull, view));
  sheet.frames(line, count, [&](int i) {
    HullView turned = view;
    turned.heading += 2 * kPi * float(i) / float(count);
    return drawHull(hull, turned);
  });
}

void drawRockLine(const RecipeLine& line, Sheet& sheet) {
  const Rock rock(rockStyle(line));
  const int size = line.whole("size", 128), count = line.whole("frames", 1);
  const float radius = line.number("radius", float(size) * 0.37f), start = line.number("turn") * kPi / 180;
  if (count == 1) return sheet.add(line, rock.draw(start, size, radius, 4));
  sheet.frames(line, count,
               [&](int i) { return rock.draw(start + 2 * kPi * float(i) / float(count), size, radius); });
}

void drawPlanetLine(const RecipeLine& line, Sheet& sheet) {
  const int size = line.whole("size", 512);
  sheet.add(line, drawPlanet(line, size, line.number("radius", float(size) * 0.42f)));
}

void drawCloudLine(const RecipeLine& line, Sheet& sheet) {
  const int width = line.whole("size", 512);
  sheet.add(line, drawCloud(line, width, line.whole("height", width)));
}

}  // namespace quennary
