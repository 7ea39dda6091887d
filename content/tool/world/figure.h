#pragma once

#include "content/tool/world/drawings.h"

namespace quennary {

/// The body of somebody in a flight suit, from the waist up, as distances: x to the side, y up, z towards the
/// viewer. Faces are never shown, for computed ones rarely convince. A small head, cloth, hoses and worn
/// plates are what keeps a figure from looking like a toy.
///
/// Its line may say `square` (angular armour), `cloak` (a leader), `engineer` (a light suit and a braid) and
/// `pirate` (a hood and stolen plates), and gives a colour for each material.
class Figure {
 public:
  enum class Material { shell, glass, dark, trim, lamp, cloth, hair, steel };
  struct Hit {
    float distance;
    Material material;

    void take(float other, Material its) {
      if (other < distance) *this = {other, its};
    }
  };

  explicit Figure(const RecipeLine& line);

  Hit at(Vec3 p) const;
  /// The same place as seen from the middle of the head, which is turned a little.
  Vec3 inHead(Vec3 p) const;
  Vec3 colour(Material material) const { return colours_[size_t(material)]; }

  const bool square, cloak, engineer, pirate;
  const uint32_t seed;

 private:
  Hit helmet(Vec3 p) const;
  Hit body(Vec3 p) const;
  void addArmour(Vec3 p, float torso, Hit& hit) const;
  void addShoulder(Vec3 p, Hit& hit) const;
  void addGear(Vec3 p, Hit& hit) const;

  Vec3 colours_[8];
};

}  // namespace quennary
