#include "content/tool/world/art.h"
#include "content/tool/world/hull.h"
#include "content/tool/world/rock.h"

namespace quennary {

// A tile needs more of the model than it shows: what stands in front of it and reaches up into it, and what
// throws shadows onto it from the upper left.
Picture drawDeck(const std::vector<RecipeLine>& recipe, int width, int height) {
  constexpr int kTile = 560;
  constexpr int kSeam = 12;  // halos cross from one tile into the next
  const Hull whole = buildHull(recipe, {}, 1);
  const float pixels = whole.length / 100, tall = (whole.highest - whole.lowest) * pixels;
  const float shadow = tall * 1.1f, reach = tall * 0.75f;
  const int across = (width + kTile - 1) / kTile, down = (height + kTile - 1) / kTile;
  const int wide = (width + across - 1) / across, high = (height + down - 1) / down;

  Picture deck(width, height);
  for (int row = 0; row < down; ++row)
    for (int column = 0; column < across; ++column) {
      HullView view;
      view.rays = kMovingRays;
      view.width = wide + 2 * kSeam;
      view.height = high + 2 * kSeam;
      view.shift = {(float(column) + 0.5f) * float(wide) - float(width) / 2,
                    (float(row) + 0.5f) * float(high) - float(height) / 2};
      const Vec2 middle{view.shift.x - shadow * 0.4f, view.shift.y / 0.8f};
      const float side =
          std::max(float(view.width) + shadow, float(view.height) / 0.8f + reach + shadow * 0.5f);
      const Hull hull = buildHull(recipe, middle * (1 / pixels), int(side));
      const Picture tile = drawHull(hull, view).cut(kSeam, kSeam, wide, high);
      deck.draw(tile, column * wide, row * high);
    }
  return deck;
}

HullView closeUp(const Hull& hull, float heading, int width, int height, int rays) {
  constexpr int kSketch = 200;
  constexpr float kMargin = 0.95f;
  HullView view;
  view.heading = heading;
  view.width = view.height = kSketch;
  view.scale = 0.6f * kSketch / float(hull.frame);
  view.rays = 1;
  const Picture sketch = drawHull(hull, view);
  int left = kSketch, right = 0, top = kSketch, bottom = 0;
  for (int y = 0; y < kSketch; ++y)
    for (int x = 0; x < kSketch; ++x) {
      const Pixel& pixel = sketch.at(x, y);
      if (pixel.a + pixel.r + pixel.g + pixel.b < 0.2f) continue;
      left = std::min(left, x), right = std::max(right, x + 1);
      top = std::min(top, y), bottom = std::max(bottom, y + 1);
    }
  const float grown =
      kMargin * std::min(float(width) / float(right - left), float(height) / float(bottom - top));
  view.shift = Vec2{float(left + right - kSketch), float(top + bottom - kSketch)} * (grown / 2);
  view.scale *= grown;
  view.width = width;
  view.height = height;
  view.rays = rays;
  return view;
}

Picture drawPortrait(const Plan& plan, const RecipeLine& line, int side) {
  if (line.has("person")) return drawPilotHead(plan, line.text("person"), side);
  if (line.has("rock")) {
    const RockStyle style = rockStyle(line);
    const float radius = float(side) * 0.45f / (style.crystals > 0 ? 1 + style.shard * 0.6f : 1);
    return Rock(style).draw(line.number("turn") * kPi / 180, side, radius);
  }
  const Hull hull = buildHull(modelOf(plan, line));
  return drawHull(hull, closeUp(hull, line.number("heading", -28) * kPi / 180, side, side, kMovingRays));
}

}  // namespace quennary
