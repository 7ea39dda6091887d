#pragma once

#include <string_view>

#include "game/core/vector2d.h"

namespace quennary {

class ActionEffect;
class EffectGpu;

/// Adds what surrounds the fireball `picture`: a flash, a ring, sparks, burning shards and smaller bursts,
/// all in the colour of its fire. A ship's destruction has `size` 1. It hits nothing and delays no result.
EffectGpu& addBlastDebris(ActionEffect& effect, std::string_view picture, Vector2D place, float size);

}  // namespace quennary
