/*
 * Picks one of two fixed particle styles by name, and computes the spark's texture in code instead
 * of loading a picture.
 */
#include "game/assets/textures/particle_effects.h"

#include <cmath>
#include <numbers>

#include "game/assets/missing.h"

namespace quennary {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

const ParticleStyle kAfterburner{.most = 60,
                                 .adds = true,
                                 .lifespan = {0.7f, 0.2f},
                                 .placeSpread = {3, 3},
                                 .startSize = {40, 8},
                                 .endSize = {8, 4},
                                 .startColor = {0x9FD8FF, 0.5f},
                                 .endColor = {0x2060FF, 0},
                                 .angle = {0, kPi},
                                 .speed = {20, 10}};

const ParticleStyle kDamage{.most = 80,
                            .adds = true,
                            .lifespan = {0.5f, 0.15f},
                            .placeSpread = {6, 6},
                            .startSize = {30, 8},
                            .endSize = {6, 3},
                            .startColor = {0xFFB060, 0.6f},
                            .endColor = {0xFF4020, 0},
                            .angle = {0, kPi / 5},
                            .speed = {200, 20}};

}  // namespace

const ParticleStyle& getParticleEffect(std::string_view name) {
  if (name == "PDamage") return kDamage;
  // "PTest1" is the name of the fallback itself, so it passes without a report.
  if (name != "PTest1") reportMissing("particles", name);
  return kAfterburner;
}

TexturePtr getParticleTexture() {
  // Keeps nothing alive: once the last user has let go, lock() gives null and the next call draws
  // the spark again.
  static std::weak_ptr<const Texture> kept;
  if (TexturePtr texture = kept.lock()) return texture;
  constexpr int kSize = 32;
  Picture picture(kSize, kSize);
  for (int y = 0; y < kSize; ++y)
    for (int x = 0; x < kSize; ++x) {
      // 15.5 lies between pixels 15 and 16, so the spark is even on all sides.
      const float middle = (kSize - 1) / 2.f;
      const float away = std::min(1.f, std::hypot(float(x) - middle, float(y) - middle) / middle);
      // Squared, the light falls off quickly: 0.5 away leaves 0.25, written as 64. Each pixel of
      // the border is at least 15.5 from the middle, so it gets 0 and the square's edge doesn't
      // show.
      const float light = (1 - away) * (1 - away);
      std::fill_n(picture.at(x, y), 4, uint8_t(std::lround(255 * light)));
    }
  TexturePtr texture = Texture::whole(std::move(picture));
  kept = texture;
  return texture;
}

}  // namespace quennary
