#pragma once

#include "content/tool/picture.h"
#include "content/tool/recipe.h"
#include "content/tool/world/cube_map.h"

namespace quennary {

/// What kind of stone it is; the words of a recipe line have the same names.
struct RockStyle {
  uint32_t seed = 1;
  Vec3 colour, dark, vein;
  float veins = 0.5f;   ///< how much of it they cross
  float glow = 0;       ///< of the veins and crystals
  float facet = 0.75f;  ///< 0 a round pebble, 1 all flat breaks
  float crater = 1;
  float rough = 0.85f, metal = 0;
  float stretch = 0.25f;  ///< how far from round
  int crystals = 0;       ///< shards that stick out
  float shard = 0.45f;    ///< how far they do
};
RockStyle rockStyle(const RecipeLine& line);

/// A tumbling rock: one radius for each direction from its middle, with normals and colours to match.
class Rock {
 public:
  explicit Rock(const RockStyle& style);
  /// `turn` in radians about its slanted axis; `radius` in pixels.
  Picture draw(float turn, int size, float radius, int rays = 3) const;

 private:
  struct Skin {
    Vec3 normal, colour, glow;
    float hollow = 0, gloss = 0;
    friend Skin operator*(Skin s, float k) {
      return {s.normal * k, s.colour * k, s.glow * k, s.hollow * k, s.gloss * k};
    }
    friend Skin operator+(Skin a, Skin b) {
      return {a.normal + b.normal, a.colour + b.colour, a.glow + b.glow, a.hollow + b.hollow,
              a.gloss + b.gloss};
    }
  };

  RockStyle style_;
  CubeMap<float> radius_;
  CubeMap<Skin> skin_;
  CubeMap<float, 16> reach_;  ///< the largest radius in and around each cell
  float largest_ = 0;
};

}  // namespace quennary
