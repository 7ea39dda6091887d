/*
 * Draws what happens on a ship or between ships: engine jets and flames, repair, jamming, a slug
 * on the hull, and beams. Each function works out one pixel from place, phase and look, and keeps
 * nothing between calls, so random choices are seeded alike for all pixels of a picture. Most
 * results are clamped or passed to a helper as light in one colour; alpha 0 adds light without
 * hiding what is behind, while the slug's body is solid.
 */
#include "content/tool/noise.h"
#include "content/tool/world/effects.h"

namespace quennary {
namespace {

/// Noise that comes back to its beginning after one phase.
float looping(Vec2 p, float phase, uint32_t seed) {
  // The phase walks a circle through the second and third coordinates of the noise, so for the
  // same p phases 0 and 1 read the same value.
  const Vec2 round = direction(phase * 2 * kPi) * 0.7f;
  return noise({p.x, p.y + round.x, round.y + 3}, seed);
}

/// The jet behind a moving ship: it begins in the middle and trails down, with knots that stand in it.
Pixel exhaust(Vec2 p, float phase, const EffectLook& look) {
  const float along = p.y / look.ratio, flicker = 1 + 0.10f * looping({0, 0}, phase, look.seed);
  if (along < -0.35f) return {};
  // t runs from 0 at the nozzle to 1 at the tip, and the jet narrows on the way from 0.44 to about
  // 0.17.
  const float t = unitRange(along / (0.97f * flicker)), slim = 0.44f * (1 - 0.62f * t);
  // The factor t holds the jet still at the nozzle and lets its tail sway.
  const float bent = p.x + 0.10f * t * looping({0, p.y * 3 - phase * 6}, phase, look.seed + 2);
  const float start = smooth(-0.10f, 0.04f, along), knots = 1 + 0.22f * std::cos(t * 26 - 1) * (1 - t);
  const float body = start * std::pow(1 - t, 1.5f);
  // The white core is narrower than the coloured jet and, with the higher power, dies out sooner.
  const float hot = bell(bent, slim * 0.42f) * start * std::pow(1 - t, 2.6f) * knots;
  const Pixel glow =
      glowing(look.colour, bell(bent, slim) * body * knots + std::exp(-length(p) * 4.5f) * 0.35f) +
      glowing(look.second, bell(bent, slim * 1.7f) * body * 0.35f);
  const float edge = smooth(1, 0.8f, std::fabs(p.x));
  return Pixel{std::min(1.f, glow.r + hot), std::min(1.f, glow.g + hot), std::min(1.f, glow.b + hot), 0} *
         edge;
}

/// A flame thrown up from near the lower edge.
Pixel flamethrower(Vec2 p, float phase, const EffectLook& look) {
  // 0 at the nozzle, 0.80 of the half height below the middle, and 1 near the upper edge, at
  // -0.95.
  const float along = (0.80f - p.y / look.ratio) / 1.75f;
  if (along < -0.05f || along > 1) return {};
  const float slim = 0.10f + 0.62f * std::pow(unitRange(along), 0.8f);
  const Vec2 flow{p.x * 1.9f, p.y * 1.9f + phase * 4};
  // Two copies of the rising flame, each faded out where it would jump back to its beginning.
  const float one = cloudy({flow.x, flow.y, 2}, 4, look.seed),
              two = cloudy({flow.x, flow.y - 4, 2}, 4, look.seed);
  // At phase 1 the second copy, set back by 4, reads what the first read at phase 0, so the clip
  // closes.
  const float turbulence = mix(one, two, phase);
  // Turbulence weighs more as along grows, so the flame is compact at the nozzle and ragged at its
  // end.
  const float density =
      smooth(0.0f, 0.5f, bell(p.x, slim) - 0.35f * along + turbulence * 0.9f * (0.35f + along)) *
      smooth(1.f, 0.5f, along) * smooth(-0.05f, 0.04f, along);
  const float heat = density * (1.25f - along);
  const Vec3 colour = mix(look.second, look.colour, smooth(0.2f, 0.7f, heat));
  // Full density turns white only in the lower half: at along = 0.5 the heat is 0.75, just where
  // white begins.
  const float white = smooth(0.75f, 1.15f, heat);
  return {std::min(1.f, colour.x * density + white), std::min(1.f, colour.y * density + white),
          std::min(1.f, colour.z * density + white * 0.8f), density * 0.35f};
}

/// Repair: a ring of light climbs over the ship and small crosses rise from it.
Pixel heal(Vec2 p, float phase, const EffectLook& look) {
  const float fade = smooth(0, 0.12f, phase) * smooth(1.f, 0.7f, phase);
  const float level = 0.55f - 1.1f * phase;
  // Stretching y by 2.6 flattens the circle into an ellipse, as if the ring were seen from the
  // side. It shrinks from 0.72 to 0.54 as it climbs.
  const float ring = std::fabs(length(Vec2{p.x, (p.y - level) * 2.6f}) - 0.72f * (1 - 0.25f * phase));
  float light = bell(ring, 0.05f) * 0.9f + bell(ring, 0.16f) * 0.25f;
  SeededRandom chance(look.seed);
  for (int i = 0; i < 9; ++i) {
    // All three draws come before the test that skips a cross, so the later crosses keep their
    // places whatever the phase.
    const float angle = chance.next() * 2 * kPi, start = chance.next() * 0.45f,
                size = chance.next(0.045f, 0.085f);
    // A cross starts by phase 0.45 and lives for 0.55, so each one has finished when the clip
    // ends.
    const float t = (phase - start) / 0.55f;
    const Vec2 home{std::cos(angle) * 0.62f, std::sin(angle) * 0.40f + 0.15f};
    if (t <= 0 || t >= 1) continue;
    const Vec2 off{std::fabs(p.x - home.x), std::fabs(p.y - home.y + 0.55f * t)};
    // Two bars joined into a cross: size is half the length of an arm and 0.32 of it half the
    // thickness.
    const float cross =
        std::min(std::max(off.x - size, off.y - size * 0.32f), std::max(off.y - size, off.x - size * 0.32f));
    light +=
        (smooth(0.012f, -0.008f, cross) + 0.5f * std::exp(-std::max(0.f, cross) * 22)) * std::sin(kPi * t);
  }
  const float glow = std::exp(-dot(p, p) * 3.2f) * 0.28f;
  return burning(look.colour, (light + glow) * fade * smooth(1.f, 0.85f, length(p)));
}

/// One quarter of a repair generator at work; the middle lies near the lower right corner.
Pixel repairQuarter(Vec2 p, float phase, const EffectLook& look) {
  const Vec2 off = Vec2{0.84f, 0.84f} - p;  // 8 of 100 pixels in from both edges
  // The angle counts in quarter turns, 0 to 1 within this picture's own quarter.
  const float out = length(off) / 1.75f, angle = std::atan2(off.y, off.x) / (kPi / 2);
  const float fade = smooth(0, 0.15f, phase) * smooth(1.f, 0.65f, phase);
  float light = 0;
  for (int i = 0; i < 3; ++i) {
    // Neighbouring rings turn in opposite directions while all of them widen.
    const float radius = 0.38f + 0.20f * float(i) + 0.10f * phase,
                turn = angle + phase * (i % 2 ? -1.2f : 1.2f);
    const float part = turn * 2.5f - std::floor(turn * 2.5f);
    light += bell(out - radius, 0.020f) * smooth(0.05f, 0.15f, part) * smooth(0.75f, 0.62f, part) *
             (1 - 0.2f * float(i));
  }
  light += 0.35f * bell(out - 0.95f * phase, 0.10f);
  // The four quarters overlap, so each fades out where its neighbour fades in.
  light *= smooth(-0.16f, 0.16f, off.x) * smooth(-0.16f, 0.16f, off.y);
  return burning(look.colour, light * fade * 1.1f * smooth(1.f, 0.92f, out));
}

/// Sparks that jump over a jammed ship.
Pixel stun(Vec2 p, float phase, const EffectLook& look) {
  // The sparks jump twelve times in a clip instead of flowing. The 0.01 keeps a phase that falls
  // just short of a step, through rounding, from showing the previous one.
  const float out = length(p), step = std::floor(phase * 12 + 0.01f);
  if (out > 0.98f) return {};
  float light = 0.10f * smooth(0.95f, 0.3f, out);
  for (int i = 0; i < 5; ++i) {
    // The seed depends on the step and the spark but not on the pixel: each spark is one connected
    // line, and every step brings new ones.
    SeededRandom chance(look.seed + uint32_t(step) * 17 + uint32_t(i) * 101);
    const Vec2 way = direction(chance.next() * 2 * kPi);
    const float shift = chance.next(-0.55f, 0.55f), along = dot(p, way),
                aside = p.x * way.y - p.y * way.x - shift;
    const float path = 0.24f * noise({along * 3.2f, float(i) * 9, step * 5}, look.seed) +
                       0.09f * noise({along * 11, float(i) * 9, step * 5}, look.seed);
    // Fades a spark towards both ends, measured from the middle of the ship, and dims one that
    // passes far from it.
    const float ends = smooth(0.92f, 0.5f, length(Vec2{along, shift}));
    light += (bell(aside - path, 0.014f) + 0.28f * bell(aside - path, 0.055f)) * ends;
  }
  return burning(look.colour, light * smooth(0.98f, 0.82f, out));
}

/// A slug of the hive that has fastened itself to a hull: wet rings that breathe, feelers and two eyes.
Pixel slug(Vec2 p, float phase, const EffectLook& look) {
  const float breath = std::sin(phase * 2 * kPi);
  const Vec2 q = turned(p, std::cos(0.5f), std::sin(0.5f));
  const float bend = q.y + 0.22f * std::sin(q.x * 2.6f + 0.4f * breath), along = q.x / 0.74f;
  const float rings = 0.035f * std::sin(q.x * 24 + breath * 1.2f);
  // Half the thickness of the body at this place. The root closes it at both ends, with unitRange
  // keeping it from going negative, and the last factor makes the end with the eyes thicker.
  const float thick = (0.26f + 0.035f * breath * std::cos(q.x * 3) + rings) *
                      std::sqrt(unitRange(1 - squared(along))) * (1 + 0.25f * along);
  Pixel light;
  for (int i = 0; i < 7; ++i) {  // feelers hold on to the ship
    const float angle = float(i) * 0.9f + 0.3f, wag = 0.12f * std::sin(phase * 2 * kPi + float(i));
    const Vec2 way = direction(angle + wag);
    const float reach = dot(p, way), off = p.x * way.y - p.y * way.x - 0.08f * std::sin(reach * 9 + float(i));
    if (reach > 0.2f && reach < 0.9f)
      light = light + glowing(look.colour, bell(off, 0.022f) * smooth(0.9f, 0.3f, reach) * 0.5f);
  }
  // Outside the body only feelers and halo are returned. Past this point thick is above 0.02 and
  // side lies strictly between -1 and 1, which the division and the root below rely on. The body
  // leaves light out, so it hides the feelers.
  if (thick <= 0.02f || std::fabs(bend) >= thick) {
    const float halo =
        thick > 0.02f ? std::exp(-(std::fabs(bend) - thick) * 9) * 0.45f * (0.8f + 0.2f * breath) : 0;
    return light + glowing(look.colour, halo);
  }
  const float side = bend / thick, round = std::sqrt(1 - side * side);
  const float lit = 0.25f + 0.75f * unitRange(round * 0.75f - side * 0.45f);
  const float vein = bell(std::fabs(side) - 0.45f, 0.12f) * (0.6f + 0.4f * breath);
  Vec3 c = look.second * lit + look.colour * (vein * 0.8f);
  const float wet = 0.55f * bell(side + 0.45f, 0.12f) * smooth(0.95f, 0.4f, std::fabs(along));
  // Taking bend without its sign mirrors one eye into two.
  const float eye = bell(length(Vec2{q.x - 0.55f, std::fabs(bend) - 0.09f}), 0.045f);
  c = c + Vec3{wet, wet, wet} + Vec3{1, 0.78f, 0.22f} * eye;
  return {std::min(1.f, c.x), std::min(1.f, c.y), std::min(1.f, c.z), 1};
}

/// Beams begin at the left edge and are stretched to their target.
Pixel beam(Vec2 p, float phase, const EffectLook& look) {
  const float height = look.ratio, y = p.y / height, along = (p.x + 1) / 2;
  const float ends = smooth(0, 0.02f, along) * smooth(1.f, 0.90f, along);
  // Six pulses fit along the beam. In one clip they advance by exactly one pulse towards the
  // target, so the end meets the beginning.
  const float run = along * 6 - phase, pulse = 0.75f + 0.25f * std::cos(run * 2 * kPi);
  // amount scales both this wobble and the swing of the threads; 0 gives a straight beam.
  const float wobble = 0.10f * looping({along * 9, 0}, phase, look.seed) * look.amount;
  const float core = bell(y - wobble, 0.07f + 0.05f * pulse), mantle = bell(y - wobble, 0.26f);
  float threads = 0;
  // Two threads half a wave apart, so they cross and seem to wind round each other.
  for (int i = 0; i < 2; ++i)
    threads += bell(y - 0.42f * look.amount * std::sin((run + float(i) * 0.5f) * 2 * kPi), 0.06f);
  const Pixel glow = glowing(look.colour, (mantle * 0.75f + bell(y, 0.55f) * 0.20f * pulse) * ends) +
                     glowing(look.second, threads * 0.55f * ends);
  const float white = core * ends;
  return {std::min(1.f, glow.r + white), std::min(1.f, glow.g + white), std::min(1.f, glow.b + white), 0};
}

/// Rings that run back along a cone: it pulls.
Pixel tractor(Vec2 p, float phase, const EffectLook& look) {
  const float y = p.y / look.ratio, along = (p.x + 1) / 2,
              ends = smooth(0, 0.05f, along) * smooth(1.f, 0.85f, along);
  // Half the opening of the cone, from 0.18 at the left to 0.80 at the right.
  const float open = 0.18f + 0.62f * along, edge = bell(std::fabs(y) - open, 0.07f),
              within = smooth(open + 0.05f, open - 0.05f, std::fabs(y));
  // Whole values of ring are the bright lines; the squared term bends them. Adding phase moves
  // them to the left, by one spacing in a clip, so the loop closes.
  const float ring = (along + 0.05f * squared(y / open)) * 7 + phase,
              near = std::fabs(ring - std::round(ring));
  return glowing(look.colour, (edge * 0.6f + within * (0.10f + 0.75f * bell(near, 0.13f))) * ends);
}

}  // namespace

EffectList shipEffects() {
  return {{"exhaust", exhaust}, {"flamethrower", flamethrower},
          {"heal", heal},       {"repairquarter", repairQuarter},
          {"stun", stun},       {"slug", slug},
          {"beam", beam},       {"tractor", tractor}};
}

}  // namespace quennary
