#pragma once

#include "content/tool/world/drawings.h"

namespace quennary {

/// The body of somebody in a flight suit, from the waist up, as distances: x to the side, y up, z towards the
/// viewer. Faces are never shown, for computed ones rarely convince. Five people can be told apart by their
/// outline alone: a fork over the forehead, a ring behind the head, goggles and a crane, a globe with a drone
/// beside it, and a hood.
///
/// Its line names one of the Roles and gives a colour for each material.
class Figure {
 public:
  enum class Role { general, admiral, mechanic, tinkerer, pirate };
  enum class Material { shell, glass, dark, trim, lamp, cloth, hair, steel, scarf };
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

  const Role role;
  const uint32_t seed;

 private:
  Hit helmet(Vec3 p) const;
  Hit generalHelmet(Vec3 p) const;
  Hit admiralHelmet(Vec3 p) const;
  Hit mechanicHelmet(Vec3 p) const;
  Hit tinkererHelmet(Vec3 p) const;
  Hit pirateHelmet(Vec3 p) const;

  Hit body(Vec3 p) const;
  void addCollar(Vec3 p, Hit& hit) const;
  void addArmour(Vec3 p, float torso, Hit& hit) const;
  void addShoulders(Vec3 p, Hit& hit) const;
  void addCloak(Vec3 p, float torso, Hit& hit) const;
  void addGear(Vec3 p, Hit& hit) const;

  Vec3 colours_[9];
};

}  // namespace quennary
