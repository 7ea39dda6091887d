#pragma once

#include "base/clock.h"
#include "game/space/world/entity.h"

namespace quennary {

/// A rock of one material, to be mined. Its shield is the units that are left in it.
class Asteroid final : public Entity {
 public:
  Asteroid(Engine& engine, Value data);
  /// The art for a material's name in any case, such as "Redrock"; the first one for an unknown name.
  static std::string getAsteroidTextureName(std::string_view material);

  // It has no target mark.
  void onTargeted() override {}
  void onDetargeted() override {}
};

/// A shard that the mining laser has broken off. After a moment a tractor beam pulls it into the ship of its
/// `owner`, over which the own pilot then reads what was loaded. The cargo itself is the server's business.
class AsteroidCargo final : public Entity {
 public:
  /// None if its owner isn't listed.
  static std::shared_ptr<Entity> create(Engine& engine, Value data);
  AsteroidCargo(Engine& engine, Value data);

  void update(bool slow) override;

 private:
  void startPull();

  const EntityRef owner_;
  Vector2D pulledFrom_;
  Duration pulledSince_{}, pullTime_{};
  bool collecting_ = false;
};

}  // namespace quennary
