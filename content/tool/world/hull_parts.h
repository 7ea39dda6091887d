#pragma once

#include <map>
#include <string>

#include "content/tool/world/hull.h"
#include "content/tool/world/outline.h"

namespace quennary {

struct Material {
  Vec3 colour;
  float rough = 0.5f, metal = 0;
  float panel = 0;  ///< width of the plates it is made of in pixels, 0 for one piece
  float wear = 0;   ///< dirt and faded paint
};

/// One line of a recipe, ready to be pressed into the maps of a model.
class HullPart {
 public:
  /// The colour of a point before its dirt is worked out: most of it disappears below later parts.
  struct Coat {
    const HullPart* part = nullptr;  ///< that gave it; none once it is worked out
    Vec2 place;
    float tone = 0, shade = 1;
    /// The finished colour, which is the surface's own where no coat is waiting.
    Vec3 dried(const Hull::Surface& surface);
  };

  HullPart(const RecipeLine& line, const Material& material, const Hull& hull, float grime);
  /// What it adds to the model's outline.
  Extent box() const;
  void press(Hull& hull, int row, std::vector<Coat>& coats) const;

 private:
  /// It may stand at several places.
  struct Copy {
    float cosine, sine;
    Extent box;
  };
  struct Plating {
    float groove = 0;  ///< 1 in the middle of a seam
    float tone = 0;    ///< darker or lighter plates
    bool vent = false;
  };
  struct Spot {
    Vec2 at;       ///< in the part's own direction, y made positive for mirrored parts
    float across;  ///< distance from the long axis
    float depth;   ///< inside the outline
  };

  Copy copyAt(float angle) const;
  void press(Hull::Surface& surface, Coat& coat, float& top, float& bottom, uint8_t& solid,
             const Spot& spot) const;
  void light(Hull::Surface& surface, Coat& coat, const Spot& spot) const;
  float wearAt(Vec2 place) const;
  Vec3 coloured(const Coat& coat, float wear) const;
  Plating plating(const Spot& spot) const;
  float topAt(const Spot& spot) const;
  float blocks(const Spot& spot, float& shade) const;

  enum class Kind { plate, cut, hole, paint, glow };
  Kind kind_;
  Stand stand_;
  Material material_;
  Outline outline_;
  bool across_;  ///< the outline lies on both sides of the axis
  bool mirrored_;
  std::vector<Copy> copies_;
  uint32_t seed_;
  float top_, bottom_, bevel_, dome_, tilt_, droop_, panel_, slant_, seam_, ventWidth_, grime_;
  float greeble_, on_, strength_, soft_, grid_, lit_;
  float edge_;  ///< further inside the outline, its depth decides nothing
  bool chamfer_, flesh_, plain_, hasBottom_, relative_;
};

}  // namespace quennary
