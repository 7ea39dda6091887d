#pragma once

#include "game/space/world/entity.h"

namespace quennary {

/// Clouds that slow ships down or hide them. The server tells who is inside; see Areas.
class EffectArea final : public Entity {
 public:
  EffectArea(Engine& engine, Value data);
};

/// A belt of tumbling rocks that can't be mined or targeted. The server lets them hit whoever flies through.
class AsteroidsArea final : public Entity {
 public:
  AsteroidsArea(Engine& engine, Value data);
};

}  // namespace quennary
