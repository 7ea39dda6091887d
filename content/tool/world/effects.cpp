/*
 * Turns one effect line of a recipe into a still or a clip. The theme lists are joined once, form=
 * picks a function from them, and that function works out every pixel from its place, the phase
 * and the look. The honeycomb shared by shield effects is here too.
 */
#include "content/tool/world/effects.h"

#include "content/tool/noise.h"
#include "content/tool/world/drawings.h"

namespace quennary {

float honeycomb(Vec2 place, float size, uint32_t& cell) {
  // The nearest of the middles of two shifted grids.
  const Vec2 step{1.7320508f * size, 3 * size};
  const auto nearest = [&](Vec2 shift) {
    const Vec2 at = place + shift;
    return Vec2{std::round(at.x / step.x) * step.x, std::round(at.y / step.y) * step.y} - shift;
  };
  const Vec2 one = nearest({0, 0}), two = nearest(step * 0.5f);
  const Vec2 middle = dot(place - one, place - one) < dot(place - two, place - two) ? one : two;
  // Rounded to tenths of size, so tiny float differences do not give one cell two numbers.
  cell = cellHash(int(std::round(middle.x / size * 10)), int(std::round(middle.y / size * 10)), 5);
  const Vec2 off{std::fabs(place.x - middle.x), std::fabs(place.y - middle.y)};
  // 0 in the middle of a cell, 1 on its border, which lies 0.866 of size away.
  const float edge = std::max(off.x, off.x * 0.5f + off.y * 0.8660254f) / (size * 0.8660254f);
  return smooth(0.80f, 0.97f, edge);
}

void drawEffectLine(const RecipeLine& line, Sheet& sheet) {
  static const EffectList kAll = [] {
    EffectList all;
    for (const EffectList& some :
         {shieldEffects(), shipEffects(), skyEffects(), markEffects(), blastEffects()})
      all.insert(all.end(), some.begin(), some.end());
    return all;
  }();
  const std::string form = line.text("form");
  Effect effect = nullptr;
  for (const auto& [name, one] : kAll)
    if (name == form) effect = one;
  if (!effect) line.fail("there is no effect of this form");

  const int width = line.whole("size", 128), height = line.whole("height", width),
            count = line.whole("frames", 1);
  const EffectLook look(line, width, height);
  const auto draw = [&](float phase) {
    // Both axes are scaled by the width, so circles stay round in pictures that are not square.
    const float scale = 2 / float(width);
    return painted(width, height, [&](Vec2 place) { return effect(place * scale, phase, look); });
  };
  if (count == 1) return sheet.add(line, draw(line.number("phase")));
  // Phase stops short of 1: four frames give 0, 0.25, 0.5 and 0.75, so a loop does not show its
  // first picture twice.
  sheet.frames(line, count, [&](int i) { return draw(float(i) / float(count)); });
}

}  // namespace quennary
