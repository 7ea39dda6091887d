#pragma once

#include <string_view>

#include "display/particle_style.h"
#include "display/texture.h"

namespace quennary {

/// How the particles of boosters fly: "PTest1" behind a ship with an afterburner, "PDamage" around one that
/// shoots harder. Whoever shows them gives them the colour of the booster's level. Other names are reported
/// and give the first one.
const ParticleStyle& getParticleEffect(std::string_view name);

/// The soft spark that all of them are made of, shared as long as anybody shows it.
TexturePtr getParticleTexture();

}  // namespace quennary
