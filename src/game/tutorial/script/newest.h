#pragma once

#include "game/core/global.h"
#include "game/space/world/game_world.h"

namespace quennary {

/// The newest entity of a class in the current sector, `newest<Station>()`; nullptr without one.
template <class Kind>
Kind* newest() {
  if (!Global::world) return nullptr;
  const std::vector<Kind*> all = Global::world->entities.getEntitylistByClass<Kind>();
  return all.empty() ? nullptr : all.front();
}

}  // namespace quennary
