#include "content/tool/noise.h"
#include "content/tool/world/effects.h"

namespace quennary {
namespace {

// Shield effects are white: the game tints them. Up is the side that was hit.

/// How far a place lies from the struck side, as an angle from 0 to half a turn.
float fromHit(Vec2 p) { return std::fabs(std::atan2(p.x, -p.y)); }

float bubbleRim(float out) {
  return bell(out - 0.93f, 0.030f) +
         0.45f * std::pow(unitRange(out / 0.94f), 5.f) * smooth(0.97f, 0.93f, out);
}

/// The bubble of a shield that stands for a while.
Pixel bubble(Vec2 p, float, const EffectLook& look) {
  const float out = length(p);
  if (out > 1) return {};
  // The honeycomb lies on a ball, so it gets finer towards the rim.
  const float lift = std::asin(std::min(1.f, out / 0.96f)) / std::max(out, 1e-3f);
  uint32_t cell;
  const float lines = honeycomb(p * lift, 0.13f, cell);
  const float shine = 0.45f * bell(length(p - Vec2{-0.42f, -0.50f}), 0.26f) * smooth(0.95f, 0.8f, out);
  const float body =
      bubbleRim(out) * (0.75f + 0.35f * unitRange(-p.x - p.y)) +
      (0.05f + 0.16f * lines + 0.08f * share(cell)) * smooth(0.2f, 0.9f, out) * smooth(0.97f, 0.92f, out);
  return glowing(look.colour, body + shine);
}

/// A wave that runs from the hit round the shield.
Pixel wave(Vec2 p, float phase, const EffectLook& look) {
  const float out = length(p);
  if (out > 1) return {};
  const float angle = fromHit(p), front = 0.15f + 2.1f * std::pow(phase, 0.75f), fade = squared(1 - phase);
  const float ring = bell(angle - front, 0.20f + 0.25f * phase);
  const float wake = smooth(front + 0.1f, front - 0.7f, angle) * std::exp(-(front - angle) * 1.1f);
  const float lift = std::asin(std::min(1.f, out / 0.96f)) / std::max(out, 1e-3f);
  uint32_t cell;
  const float lines = honeycomb(p * lift, 0.12f, cell);
  const float cells = (0.25f + 0.75f * lines) * smooth(0.25f, 0.85f, out) * smooth(0.97f, 0.92f, out);
  const float start =
      bell(length(p - Vec2{0, -0.88f}), 0.16f + 0.3f * phase) * squared(1 - unitRange(phase * 2.2f));
  return burning(look.colour,
                 ((ring * 1.2f + wake * 0.6f) * (bubbleRim(out) + 0.55f * cells) + start) * fade);
}

/// Cells that light up one after another round the struck place, which is the upper right here.
Pixel hexes(Vec2 p, float phase, const EffectLook& look) {
  uint32_t cell;
  const float lines = honeycomb(p, 0.17f, cell), late = share(cell) * 0.35f;
  const Vec2 hit{0.50f, -0.50f};
  const float near = length(p - hit), out = length(p);
  const float t = (phase - late - near * 0.30f) * 1.9f;
  const float flash = t < 0 ? 0 : std::exp(-t * 3.4f) * smooth(0, 0.08f, t);
  const float place = smooth(0.72f, 0.1f, near) * smooth(0.98f, 0.86f, out) * smooth(0.25f, 0.55f, out);
  return burning(look.colour, place * flash * (0.35f + 0.9f * lines) * smooth(1.f, 0.7f, phase) * 1.5f);
}

/// A blade of force that turns a shot aside.
Pixel deflector(Vec2 p, float phase, const EffectLook& look) {
  const float out = length(p), angle = fromHit(p), open = 1.05f * smooth(0, 0.25f, phase);
  const float arc =
      bell(out - 0.78f - 0.08f * phase, 0.035f) + 0.4f * bell(out - 0.70f - 0.1f * phase, 0.07f);
  const float ripples = 0.6f + 0.4f * std::sin(angle * 14 - phase * 18);
  const float sparks =
      smooth(0.62f, 0.9f, noise({p.x * 9, p.y * 9, phase * 9}, look.seed)) * bell(out - 0.86f, 0.08f);
  const float within = smooth(open + 0.1f, open - 0.35f, angle);
  return burning(look.colour, (arc * ripples + sparks) * within * smooth(1.f, 0.45f, phase) * 1.3f);
}

/// Short bars that close in front of a missile.
Pixel bars(Vec2 p, float phase, const EffectLook& look) {
  const float shut = smooth(0, 0.2f, phase), fade = smooth(1.f, 0.5f, phase);
  float light = 0;
  for (int i = 0; i < 5; ++i) {
    const float angle = (float(i) - 2) * 0.30f, late = std::fabs(float(i) - 2) * 0.08f;
    const Vec2 off = turned(p, std::cos(-angle), std::sin(-angle)) + Vec2{0, 0.80f + 0.12f * (1 - shut)};
    const float box = std::max(std::fabs(off.x) - 0.10f, std::fabs(off.y) - 0.028f);
    const float on = smooth(late, late + 0.12f, phase);
    light += on * (smooth(0.012f, -0.008f, box) + 0.55f * std::exp(-std::max(0.f, box) * 20));
  }
  return burning(look.colour, light * fade);
}

/// Lightning that runs along the shield from the hit.
Pixel crackle(Vec2 p, float phase, const EffectLook& look) {
  const float out = length(p), angle = fromHit(p), reach = 0.4f + 1.9f * phase;
  float light = 0;
  for (int i = 0; i < 3; ++i) {
    const float jump = std::floor(phase * 12) * 3.7f + float(i) * 11;
    const float path = 0.84f + 0.13f * noise({angle * 5, jump, p.x > 0 ? 3.f : 9.f}, look.seed) +
                       0.05f * noise({angle * 17, jump, 1}, look.seed);
    light += bell(out - path, 0.014f) + 0.35f * bell(out - path, 0.05f);
  }
  const float within = smooth(reach, reach - 0.5f, angle) * smooth(reach - 1.6f, reach - 0.8f, angle);
  return burning(look.colour, light * within * smooth(1.f, 0.6f, phase) * 0.8f);
}

/// A heavy double wall against bombs.
Pixel bulwark(Vec2 p, float phase, const EffectLook& look) {
  const float out = length(p), angle = fromHit(p), cell = angle * 5.2f, in = cell - std::floor(cell);
  const float wall = bell(out - 0.80f, 0.055f) + 0.8f * bell(out - 0.64f, 0.030f);
  const float gaps = smooth(0.04f, 0.12f, in) * smooth(0.96f, 0.88f, in);
  const float shock = bell(out - 0.80f - 0.18f * phase, 0.03f) * (1 - phase);
  const float within = smooth(1.35f, 1.05f, angle) * smooth(0, 0.1f, phase);
  return burning(look.colour, (wall * gaps * smooth(1.f, 0.35f, phase) + shock) * within * 1.15f);
}

/// Radio waves; down is the struck side.
Pixel radio(Vec2 p, float phase, const EffectLook& look) {
  const Vec2 from = p - Vec2{0, -0.1f};
  const float out = length(from), angle = std::fabs(std::atan2(from.x, from.y));
  float light = 0;
  for (int i = 0; i < 3; ++i) {
    const float t = phase * 1.6f - float(i) * 0.22f;
    if (t > 0 && t < 1) light += bell(out - 0.15f - 0.75f * t, 0.035f) * (1 - t);
  }
  return burning(look.colour, light * smooth(0.95f, 0.65f, angle) * 1.3f);
}

/// Where a shot strikes: a short star with sparks that leave the ship.
Pixel flash(Vec2 p, float phase, const EffectLook& look) {
  const float out = length(p), fade = squared(1 - phase);
  float light = std::exp(-out * (5 + 9 * phase)) * 1.5f * fade;
  const float rays = std::pow(std::fabs(std::cos(std::atan2(p.x, -p.y) * 3)), 24.f);
  light += rays * std::exp(-out * 3.4f) * fade * 0.8f;
  SeededRandom chance(look.seed);
  for (int i = 0; i < 12; ++i) {
    const Vec2 way = direction(chance.next(-2.5f, -0.64f));
    const Vec2 off = p - way * (0.12f + 0.75f * chance.next(0.5f, 1) * std::sqrt(phase));
    light += bell(off.x * way.y - off.y * way.x, 0.018f) * bell(dot(off, way), 0.07f) * (1 - phase) * 1.2f;
  }
  return burning(look.colour, light * smooth(1.f, 0.8f, out));
}

}  // namespace

EffectList shieldEffects() {
  return {{"bubble", bubble},       {"shieldwave", wave}, {"hexes", hexes},
          {"deflector", deflector}, {"bars", bars},       {"crackle", crackle},
          {"bulwark", bulwark},     {"radio", radio},     {"flash", flash}};
}

}  // namespace quennary
