/*
 * Builds a hull from the recipe that from= names and draws it once or, with more frames, as a full
 * turn in equal steps.
 */
#include "content/tool/world/drawings.h"
#include "content/tool/world/hull.h"

namespace quennary {

void drawHullLine(const RecipeLine& line, Sheet& sheet) {
  const Hull hull = buildHull(readRecipe(sheet.plan, line.text("from")));
  HullView view;
  view.scale = line.number("scale", 1);
  view.width = line.whole("width");
  view.height = line.whole("height");
  view.glow = line.number("glow", 1);
  view.heading = line.number("heading") * kPi / 180;
  const int count = line.whole("frames", 1);
  if (count == 1) return sheet.add(std::string(line.word(1)), drawHull(hull, view));
  sheet.frames(line, count, [&](int i) {
    HullView turned = view;
    // Of 16 frames the last stands 337.5 degrees on, so the first follows it without a repeat.
    turned.heading += 2 * kPi * float(i) / float(count);
    return drawHull(hull, turned);
  });
}

}  // namespace quennary
