#include "content/tool/noise.h"
#include "content/tool/world/effects.h"

// What flies out of an explosion. The lights are white; the game gives them the colour of the fire.
namespace quennary {
namespace {

/// The first instant: a glow with uneven rays and a long level streak.
Pixel blastFlash(Vec2 p, float, const EffectLook& look) {
  const float out = length(p);
  const Vec2 round = p * (1 / std::max(out, 1e-4f));
  const float rays = squared(unitRange(0.45f + 1.3f * noise({round.x * 6, round.y * 6, 0.5f}, look.seed)));
  const float glow = 0.9f * std::exp(-out * out * 22) + 0.30f * std::exp(-out * out * 5);
  const float streak = bell(p.y, 0.004f + 0.028f * (1 - out));
  return glowing(look.colour, (glow + 0.9f * rays * std::exp(-out * 4) + streak) * smooth(1.f, 0.45f, out));
}

/// A sharp front, with threads of gas behind it.
Pixel blastRing(Vec2 p, float, const EffectLook& look) {
  const float out = length(p);
  const Vec2 round = p * (1 / std::max(out, 1e-4f));
  const float threads = unitRange(0.5f + cloudy({round.x * 9, round.y * 9, out * 2}, 3, look.seed));
  const float uneven = 0.75f + 0.6f * noise({round.x * 1.6f, round.y * 1.6f, 0.5f}, look.seed + 1);
  const float wake = smooth(0.95f, 0.93f, out) * std::pow(unitRange(out / 0.94f), 7.f) * threads;
  return glowing(look.colour, (bell(out - 0.94f, 0.014f) + 0.75f * wake) * uneven * smooth(1.f, 0.98f, out));
}

/// Its head is at the right.
Pixel blastSpark(Vec2 p, float, const EffectLook& look) {
  const float along = unitRange((p.x + 1) / 1.85f), across = p.y / look.ratio;
  const float core = bell(across, 0.08f + 0.22f * along), halo = 0.3f * bell(across, 0.15f + 0.4f * along);
  return glowing(look.colour, (core + halo) * along * along * smooth(1.f, 0.85f, p.x) * 1.3f);
}

/// A torn piece of hull whose edge still glows. Each phase is another piece.
Pixel blastShard(Vec2 p, float phase, const EffectLook& look) {
  SeededRandom chance(look.seed + uint32_t(phase * 100));
  constexpr int kSides = 5;
  float inside = 1;
  for (int side = 0; side < kSides; ++side) {
    const Vec2 outwards = direction((float(side) + chance.next(-0.3f, 0.3f)) * 2 * kPi / kSides);
    inside = std::min(inside, chance.next(0.3f, 0.55f) - dot({p.x * 0.8f, p.y * 1.25f}, outwards));
  }
  const float cover = smooth(-0.03f, 0.03f, inside), lit = p.x + 2 * p.y < 0 ? 1.f : 0.45f;
  const float heat = bell(inside, 0.09f) * unitRange(2 * (p.x + p.y)) * smooth(1.f, 0.85f, length(p));
  return Pixel{look.colour.x * lit, look.colour.y * lit, look.colour.z * lit, 1} * cover +
         glowing(look.second, heat);
}

}  // namespace

EffectList blastEffects() {
  return {{"blastflash", blastFlash},
          {"blastring", blastRing},
          {"blastspark", blastSpark},
          {"blastshard", blastShard}};
}

}  // namespace quennary
