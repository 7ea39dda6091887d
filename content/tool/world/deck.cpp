#include "content/tool/world/hull.h"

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

}  // namespace quennary
