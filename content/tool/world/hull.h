#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "content/tool/picture.h"
#include "content/tool/recipe.h"
#include "content/tool/vector.h"

namespace quennary {

/// The model of a ship, a station or a box: maps of what its parts cover, seen from above. Each point is a
/// column from bottom to top with its colour and material, so plates, stripes, lamps and dirt are painted
/// flat, and there is nothing below an overhang. Recipes measure in units, a ship is 100 long and points to
/// the right.
struct Hull {
  struct Surface {
    Vec3 colour, lamp;  ///< lamp: light it gives off
    float rough = 0.5f, metal = 0;
  };
  /// What changes slowly from point to point.
  struct Surroundings {
    Vec3 side;       ///< colour of the walls, without fine detail
    Vec3 outward;    ///< away from the model
    Vec3 lit;        ///< light of lamps nearby that reaches it
    float open = 1;  ///< how much of the sky it sees
  };

  float length = 124;  ///< pixels that 100 units take
  int frame = 146;     ///< side of a picture that holds it at every heading
  int detail = 6;      ///< map points for each of these pixels
  Vec3 windows;        ///< light of the rows of windows in the walls, black for none
  float windowSize = 1.2f;

  Vec3 rim;  ///< a line of light along the outline, which parts dark models from a dark sky; black for none

  float spill = 0;     ///< how far lamps light the ground, where this is more than a few pixels
  float daylight = 1;  ///< share of the sun and the sky: indoors lamps count for more

  int width = 0, height = 0;  ///< of the maps
  Vec2 origin;                ///< where they have the place 0,0 of the recipe
  float density = 1;          ///< map points for each unit
  float lowest = 0, highest = 0;
  float level = 0;  ///< the height that is drawn where the maps say, between those two
  struct Column {
    float bottom = 0, top = 0;
  };
  std::vector<Column> columns;  ///< as thin as paper, below everything, where there is nothing
  std::vector<uint8_t> solid;
  std::vector<Surface> surface;
  int halvings = 0;  ///< of the surroundings: each is that of one point, or of 2 × 2 where these are small
  int shares = 0;    ///< surroundings in a row
  std::vector<Surroundings> surroundings;

  /// The highest top in and around each block of points: rays skip empty space with it.
  static constexpr int kBlock = 16;
  int blocks = 0;  ///< in a row
  std::vector<float> ceiling;

  /// One place of a relief; nothing is there where it has no height.
  struct Point {
    float height = 0, rough = 0.4f, metal = 0, glow = 0;
    Vec3 colour;
  };

  size_t index(int x, int y) const { return size_t(y) * width + x; }
  size_t shareOf(int x, int y) const { return size_t(y >> halvings) * shares + (x >> halvings); }
  /// The place in units of the middle of a point.
  Vec2 placeOf(int x, int y) const {
    return (Vec2{float(x) + 0.5f, float(y) + 0.5f} - origin) * (1 / density);
  }
};

/// Builds the model a recipe describes; README.md tells its words. With `frame` only that much of it, round a
/// place; its recipe then has to name its lowest and highest points.
Hull buildHull(const std::vector<RecipeLine>& recipe, Vec2 middle = {}, int frame = 0);

/// A model 100 units wide from a function of the place, counted from its middle.
Hull buildRelief(const std::function<Hull::Point(Vec2 place)>& at);

/// Enough for pictures that replace each other all the time or are made smaller, at little more than half the
/// cost.
constexpr int kMovingRays = 3;

struct HullView {
  float heading = 0;          ///< clockwise on the screen, 0 to the right
  int width = 0, height = 0;  ///< of the picture; 0: the frame of the model
  float scale = 1;
  int rays = 4;    ///< each way in a pixel; kMovingRays for frames
  float glow = 1;  ///< strength of the halos round lamps and engines
  Vec2 shift;      ///< pixels from the middle of the model to that of the picture
};
Picture drawHull(const Hull& hull, const HullView& view);

/// Fills a picture of this size with the model, whatever its outline.
HullView closeUp(const Hull& hull, float heading, int width, int height, int rays = HullView().rays);

/// A model as wide as a screen, for which one set of maps would take too much memory: tile by tile.
Picture drawDeck(const std::vector<RecipeLine>& recipe, int width, int height);

}  // namespace quennary
