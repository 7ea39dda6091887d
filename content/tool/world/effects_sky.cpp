#include "content/tool/noise.h"
#include "content/tool/world/effects.h"

namespace quennary {
namespace {

/// A thin patch of fog without an outline of its own.
Pixel fog(Vec2 p, float, const EffectLook& look) {
  const Vec3 q{p.x * 1.1f, p.y * 1.1f, float(look.seed) * 1.7f};
  const Vec3 bend{cloudy(q, 4, look.seed), cloudy(q + Vec3{4, 1, 0}, 4, look.seed), 0};
  const float gas = 0.5f + cloudy(q * 1.2f + bend * 1.5f, 6, look.seed + 3, 0.5f);
  const float out = length(p) + 0.35f * bend.x;
  const float density = smooth(0.95f, 0.05f, out) * smooth(0.1f, 1.0f, gas) * smooth(1.f, 0.85f, length(p));
  const Vec3 colour = mix(look.colour, look.second, unitRange(0.5f + bend.y));
  return glowing(colour, density * 0.34f * look.amount);
}

/// A disc of mist in which ships hide; many of them lie over one another.
Pixel mist(Vec2 p, float, const EffectLook& look) {
  const Vec3 q{p.x * 1.6f, p.y * 1.6f, float(look.seed) * 2.3f};
  const Vec3 bend{cloudy(q, 4, look.seed), cloudy(q + Vec3{4, 1, 0}, 4, look.seed), 0};
  const float gas = unitRange(0.55f + 1.1f * cloudy(q * 1.3f + bend, 6, look.seed + 3, 0.55f));
  const float alpha = smooth(1.f, 0.35f, length(p) + 0.16f * bend.x) * (0.25f + 0.75f * gas) * 0.62f *
                      look.amount * smooth(1.f, 0.9f, length(p));
  const Vec3 colour = mix(look.second, look.colour, unitRange(gas + 0.35f * (-p.x - p.y) * 0.7f));
  return {colour.x * alpha, colour.y * alpha, colour.z * alpha, alpha};
}

/// A disc of magnetic field: charged haze, and threads of light that follow its lines.
Pixel magnetic(Vec2 p, float, const EffectLook& look) {
  const float out = length(p), body = smooth(1.f, 0.25f, out);
  const Vec3 q{p.x * 1.5f, p.y * 1.5f, float(look.seed) * 3.1f};
  const Vec3 bend{cloudy(q, 3, look.seed), cloudy(q + Vec3{4, 1, 0}, 3, look.seed), 0};
  const auto threads = [&](float scale, float thin, uint32_t seed) {
    return std::pow(1 - std::fabs(noise((q + bend * 1.3f) * scale, look.seed + seed)), thin);
  };
  const float haze = unitRange(0.5f + cloudy(q * 1.4f + bend, 4, look.seed + 9));
  const float light = 0.75f * threads(1.3f, 34, 3) + 0.45f * threads(2.9f, 22, 5) * haze;
  const float alpha = body * (0.10f + 0.22f * haze) * look.amount;
  const Pixel field = glowing(look.colour, body * (light * 0.55f + haze * 0.10f) * look.amount);
  return {field.r + look.second.x * alpha, field.g + look.second.y * alpha, field.b + look.second.z * alpha,
          alpha};
}

/// Dust that passes the camera: a dot at rest, a streak when flying. Its head is 3 pixels from the right edge
/// of the picture, which is amount * 4 + 12 wide.
Pixel dust(Vec2 p, float, const EffectLook& look) {
  const float width = look.amount * 4 + 12, x = (p.x + 1) * width / 2, y = p.y * width / 2;
  const float behind = width - 4.5f - x, reach = width - 10;
  const float head = std::exp(-(squared(behind) + squared(y)) / 3.2f);
  const float tail =
      behind > 0 && reach > 3 ? bell(y, 1.0f) * squared(unitRange(1 - behind / reach)) * 0.55f : 0;
  return glowing(look.colour, head * 0.95f + tail);
}

/// A star with a cross of light.
Pixel star(Vec2 p, float, const EffectLook& look) {
  const Vec2 a{std::fabs(p.x), std::fabs(p.y)};
  const float out = length(p),
              cross = bell(a.y, 0.022f) * std::exp(-a.x * 5.5f) + bell(a.x, 0.022f) * std::exp(-a.y * 5.5f);
  return burning(look.colour, (std::exp(-out * out * 260) * 1.5f + std::exp(-out * 13) * 0.75f +
                               cross * 0.7f * look.amount) *
                                  smooth(1.f, 0.6f, out));
}

/// A storm cloud, lit from the upper left.
Pixel stormCloud(Vec2 p, float, const EffectLook& look) {
  const Vec3 q{p.x * 1.7f, p.y / look.ratio * 1.3f, float(look.seed) * 1.9f};
  const auto density = [&](Vec3 at) {
    const Vec3 bend{cloudy(at, 4, look.seed), cloudy(at + Vec3{4, 1, 0}, 4, look.seed), 0};
    return cloudy(at * 1.5f + bend * 1.1f, 6, look.seed + 3, 0.53f);
  };
  const float out = length(Vec2{p.x, p.y / look.ratio}), here = density(q),
              towards = density(q + Vec3{-0.10f, -0.10f, 0});
  const float body = smooth(0.0f, 0.45f, here + 0.62f - out * 0.95f) * smooth(1.f, 0.86f, out);
  const float lit = unitRange(0.45f + (here - towards) * 2.2f);
  const Vec3 colour = mix(look.second, look.colour, lit);
  const float alpha = body * 0.80f * look.amount;
  return {colour.x * alpha, colour.y * alpha, colour.z * alpha, alpha};
}

/// Lightning inside such a cloud: a branch and the glow it throws on the gas.
Pixel lightning(Vec2 p, float, const EffectLook& look) {
  const float x = p.x, y = p.y / look.ratio, out = length(Vec2{x, y});
  const auto branch = [&](float shift, float slope, float from, float to) {
    const float path = shift + slope * (x - from) + 0.30f * noise({x * 3.1f, shift * 7, 2}, look.seed) +
                       0.10f * noise({x * 11, shift * 7, 5}, look.seed);
    const float within = smooth(from - 0.05f, from + 0.05f, x) * smooth(to + 0.05f, to - 0.1f, x);
    return (bell(y - path, 0.010f) * 1.2f + bell(y - path, 0.05f) * 0.45f + bell(y - path, 0.22f) * 0.30f) *
           within;
  };
  const float light = branch(0, 0.1f, -0.7f, 0.7f) + 0.7f * branch(0.02f, 0.75f, -0.1f, 0.45f) +
                      0.6f * branch(-0.05f, -0.8f, 0.15f, 0.6f);
  const float gas = 0.6f + 0.8f * cloudy({x * 3, y * 3, 1}, 5, look.seed + 9);
  return burning(look.colour, (light + 0.35f * std::exp(-out * out * 3.2f) * gas) * smooth(0.95f, 0.6f, out));
}

/// White light to turn behind a reward: a soft glow (amount 0), or rays that break out from behind whatever
/// lies on it. They are as fine as `amount` says, and of unlike strength and length.
Pixel sun(Vec2 p, float, const EffectLook& look) {
  const float out = length(p);
  if (look.amount <= 0) return glowing(look.colour, std::exp(-out * out * 4.2f) * smooth(1.f, 0.6f, out));
  const Vec2 towards = out > 0 ? p * (look.amount / out) : Vec2{};
  const float seed = float(look.seed) * 3.7f;
  const float beam = unitRange(0.5f + 1.1f * cloudy({towards.x, towards.y, seed}, 4, look.seed, 0.6f));
  const float broad = unitRange(0.5f + 1.2f * noise({towards.x * 0.22f, towards.y * 0.22f, seed}, look.seed));
  const float reach = 0.45f + 0.55f * broad, light = squared(beam) * (0.35f + 0.9f * broad);
  return glowing(look.colour, light * std::pow(unitRange(1 - out / reach), 1.7f) * 1.25f);
}

/// Light that a lens draws out to both sides, brightest in the middle.
Pixel streak(Vec2 p, float, const EffectLook& look) {
  const float y = p.y / look.ratio, along = unitRange(1 - std::fabs(p.x));
  const float thin = std::exp(-std::fabs(y) * (26 - 18 * squared(squared(along))));
  const float wide = std::exp(-y * y * 9) * smooth(1.f, 0.7f, std::fabs(y));
  return burning(look.colour, thin * std::pow(along, 1.6f) + 0.35f * wide * std::pow(along, 5.f));
}

/// A quarter of a shock wave with its corner in the upper left.
Pixel shockQuarter(Vec2 p, float, const EffectLook& look) {
  const float out = length(p + Vec2{1, 1}) / 2, angle = std::atan2(p.y + 1, p.x + 1);
  const float grain =
      0.8f + 0.4f * noise({std::cos(angle * 4) * 5, std::sin(angle * 4) * 5, out * 3}, look.seed);
  const float front = bell(out - 0.93f, 0.022f),
              wake = smooth(0.95f, 0.90f, out) * std::pow(unitRange(out / 0.93f), 9.f);
  return burning(look.colour, (front + wake * 0.5f * grain) * smooth(1.f, 0.97f, out));
}

/// Dark clouds that turn round the black eye of a storm, with lightning in them. They turn the other way than
/// the field of a jumpgate: one carries ships, the other hurts them. A whole number of arms pass in a loop.
Pixel swirl(Vec2 p, float phase, const EffectLook& look) {
  constexpr float kEye = 0.17f;
  const Vec2 flat{-p.x, p.y / look.ratio};
  const float out = length(flat),
              angle = std::atan2(flat.y, flat.x) + 2.9f * std::log(out + 0.12f) - phase * 2 * kPi / 3;
  const Vec2 round = direction(angle * 3);
  const Vec3 q{round.x * 0.9f, round.y * 0.9f, out * 3.4f};
  const float gas = cloudy(q, 6, look.seed, 0.6f), arms = unitRange(0.42f + 0.36f * round.x + 1.1f * gas);
  const float body = smooth(1.f, 0.55f, out - 0.3f * gas) * smooth(1.f, 0.9f, out);
  const float beyond = smooth(kEye, kEye + 0.16f, out);
  const float bolt = std::pow(1 - std::fabs(noise(q * 2.1f, look.seed + 3)), 26.f) * beyond * squared(arms);
  const float edge = bell(out - kEye - 0.05f * gas, 0.035f) * unitRange(0.15f + 1.1f * arms);
  const float alpha = 0.9f * body;
  const Vec3 c = (look.second * 0.9f + look.colour * (arms * beyond * (1.1f - 0.5f * out))) * body +
                 look.hot * (edge + 0.8f * bolt * body);
  return Pixel{std::min(1.f, c.x), std::min(1.f, c.y), std::min(1.f, c.z), alpha} * look.amount;
}

/// The end of a storm: the whirl flies apart.
Pixel swirlEnd(Vec2 p, float phase, const EffectLook& look) {
  const Vec2 flat{p.x, p.y / look.ratio};
  const float grown = 0.35f + 0.65f * std::sqrt(phase), fade = squared(1 - phase), out = length(flat);
  const Pixel whirl = swirl({p.x / grown, p.y / grown}, phase * 1.5f, look);
  const float ring = bell(out - 0.95f * std::sqrt(phase), 0.05f + 0.05f * phase) * fade;
  const float flash = std::exp(-out * (3 + 8 * phase)) * squared(unitRange(1 - phase * 2));
  return whirl * fade + burning(look.colour, (ring + flash) * smooth(1.f, 0.8f, out));
}

}  // namespace

EffectList skyEffects() {
  return {{"fog", fog},
          {"mist", mist},
          {"magnetic", magnetic},
          {"dust", dust},
          {"star", star},
          {"storm", stormCloud},
          {"lightning", lightning},
          {"sun", sun},
          {"streak", streak},
          {"shockquarter", shockQuarter},
          {"swirl", swirl},
          {"swirlend", swirlEnd}};
}

}  // namespace quennary
