/*
 * Draws a planet as a lit ball seen straight on, with the glow of its air round the disc.
 * drawPlanet() reads the recipe line into a style, then works on the picture's rows in parallel
 * and sends one or more rays through each pixel: those that meet the disc take the colour of the
 * ground or of gas belts, the others the glow. On solid ground the order is surface, sunlight,
 * cracks and clefts, clouds, town lights and last the air, and each step changes what the earlier
 * ones left, so moving one changes what covers what.
 */
#include "content/tool/world/planet.h"

#include <utility>

#include "content/tool/colour.h"
#include "content/tool/noise.h"
#include "content/tool/thread_pool.h"

namespace quennary {
namespace {

// Cracks or clefts that the recipe leaves out stay black, and black turns their step off. A gas
// planet makes its belts from sea, land, shore and high, and ignores ice, clouds and towns.
struct PlanetStyle {
  explicit PlanetStyle(const RecipeLine& line)
      : seed(uint32_t(line.whole("seed", 1))),
        gas(line.has("gas")),
        sea(colourOf(line.rgb("sea", 0x0B3350))),
        shore(colourOf(line.rgb("shore", 0xA89468))),
        land(colourOf(line.rgb("land", 0x4A6B3A))),
        high(colourOf(line.rgb("high", 0x7A6A58))),
        ice(colourOf(line.rgb("ice", 0xE6EEF4))),
        air(colourOf(line.rgb("air", 0x5AB0FF))),
        cloud(colourOf(line.rgb("cloud", 0xF2F5F8))),
        cracks(line.has("cracks") ? colourOf(line.rgb("cracks", 0)) : Vec3{}),
        clefts(line.has("clefts") ? colourOf(line.rgb("clefts", 0)) : Vec3{}),
        level(line.number("level", 0.02f)),
        clouds(line.number("clouds", 0.36f)),
        thickness(line.number("thickness", 0.06f)),
        towns(line.number("towns")),
        cold(line.number("cold", 0.8f)) {}

  uint32_t seed;
  bool gas;
  Vec3 sea, shore, land, high, ice, air, cloud;
  Vec3 cracks;  ///< light from inside, on the night side too
  Vec3 clefts;  ///< the same between the plates of a crust that has burst everywhere
  float level;  ///< of the sea, -0.35 for none
  float clouds;
  float thickness;  ///< of the air, in radii
  float towns;
  float cold;  ///< latitude from which there is ice
};

/// How far it is to the border between the two nearest of many points, which stand one to a unit cube.
float distanceToBorder(Vec3 p, uint32_t seed) {
  Vec3 nearest, second;
  float least = 1e9f, next = 1e9f;
  const int x = int(std::floor(p.x)), y = int(std::floor(p.y)), z = int(std::floor(p.z));
  for (int i = 0; i < 27; ++i) {
    // The digits of i in base 3 step through the point's own cell and its 26 neighbours: i = 5
    // gives 1, 0, -1.
    const int u = x + i % 3 - 1, v = y + i / 3 % 3 - 1, w = z + i / 9 - 1;
    const uint32_t hash = cellHash(u, v, w, seed);
    const Vec3 off =
        Vec3{float(u) + share(hash), float(v) + share(scramble(hash)), float(w) + share(scramble(hash + 1))} -
        p;
    const float far = dot(off, off);
    if (far < least) {
      next = std::exchange(least, far);
      second = std::exchange(nearest, off);
    } else if (far < next) {
      next = far;
      second = off;
    }
  }
  // The border is the plane halfway between the two points, at right angles to the line that joins
  // them. With nearest at 0.2 and second at -0.6 along x, the middle is -0.2, the direction -1 and
  // the distance 0.2.
  return dot((nearest + second) * 0.5f, unit(second - nearest));
}

class Planet {
 public:
  explicit Planet(const PlanetStyle& style) : style_(style) {}

  /// The ground where the planet shows this normal to the viewer.
  Vec3 at(Vec3 normal) const {
    // Only the pattern is tilted, by about 23 degrees; the sun and the air over the disc use the
    // untilted normal.
    const Vec2 tilted = turned({normal.x, normal.y}, std::cos(0.41f), std::sin(0.41f));
    const Vec3 d{tilted.x, tilted.y, normal.z};
    const float sun = dot(normal, kSun), day = smooth(-0.12f, 0.30f, sun);
    Vec3 c = style_.gas ? bands(d, sun, day) : ground(d, normal, sun, day);
    // Air over the disc: thicker towards the rim, orange where the day ends.
    const float edge = std::sqrt(std::max(0.f, 1 - normal.z * normal.z)),
                dusk = std::exp(-squared((sun - 0.04f) / 0.13f));
    const Vec3 air = mix(style_.air, kDusk, 0.55f * dusk);
    const float veil = unitRange(std::pow(edge, 7.f) * 0.85f + 0.06f) * smooth(-0.16f, 0.35f, sun);
    // From a thickness of 0.1 on the veil has its full strength. The default 0.06 takes 0.6 of it,
    // so the sunlit rim is 0.91 * 0.6 = 0.55 air; 0 leaves the ground as it is.
    c = mix(c, air * 1.25f, veil * std::min(1.f, style_.thickness * 10));
    return exposed((c + Vec3{0.0035f, 0.006f, 0.011f}) * 0.85f);
  }

  /// The glow outside the disc.
  Vec3 airAt(Vec2 place) const {
    // Unlike at(), this returns light that the caller still has to expose. The height counts in
    // thicknesses of the air: with 0.06 the glow ends at 1 + 1.6 * 0.06 = 1.096 radii. A thickness
    // of 0 is caught before the quotient is used.
    const float out = length(place), height = (out - 1) / style_.thickness;
    if (style_.thickness <= 0 || height > 1.6f) return {};
    const float thin = std::exp(-height * 3.4f) * smooth(1.6f, 0.75f, height);
    const float sun = dot(place * (1 / out), Vec2{kSun.x, kSun.y});
    return mix(kDusk, style_.air, smooth(-0.15f, 0.25f, sun)) * (thin * smooth(-0.42f, 0.55f, sun) * 0.95f);
  }

 private:
  static inline const Vec3 kSun = unit({-0.72f, -0.42f, 0.45f});
  static constexpr Vec3 kDusk{1.0f, 0.42f, 0.18f};

  float heightAt(Vec3 d, Vec3 bend) const {
    return cloudy(d * 1.35f + bend * 0.55f, 8, style_.seed + 20, 0.54f) +
           0.16f * ridged(d * 3.4f + bend, 5, style_.seed + 21) - 0.08f;
  }

  float cloudAt(Vec3 d) const {
    // Needed for a clear sky, as the limits below would still let clouds through at 0.
    if (style_.clouds <= 0) return 0;
    const Vec3 swirl{cloudy(d * 2.1f, 4, style_.seed + 80), cloudy(d * 2.1f, 4, style_.seed + 81), 0};
    const float gas =
        cloudy(Vec3{d.x, d.y * 1.9f, d.z} * 1.7f + swirl * 0.9f, 7, style_.seed + 90, 0.56f) + 0.22f;
    // More clouds lower both limits: the default 0.36 has them begin at 0.16 and close at 0.62,
    // while 1 has them begin at -0.19 and close at 0.33.
    return smooth(0.36f - 0.55f * style_.clouds, 0.78f - 0.45f * style_.clouds, gas);
  }

  Vec3 ground(Vec3 d, Vec3 normal, float sun, float day) const {
    const uint32_t seed = style_.seed;
    const Vec3 bend{cloudy(d * 1.6f, 4, seed), cloudy(d * 1.6f, 4, seed + 7), cloudy(d * 1.6f, 4, seed + 9)};
    constexpr float kNear = 0.006f;
    const float height = heightAt(d, bend), latitude = std::fabs(d.y), wet = cloudy(d * 2.3f, 4, seed + 33);
    const float above = height - style_.level;
    // Latitude is the sine of the angle here, so the default 0.8 means about 53 degrees. Height
    // and wet shift the limit, which makes the edge of the ice ragged.
    const float ice =
        smooth(style_.cold - 0.06f, style_.cold + 0.06f, latitude + 0.16f * height + 0.10f * wet);
    Vec3 c, slope = normal;
    float gloss = 0, night = 0;
    if (above > 0) {
      c = mix(style_.shore, style_.land, smooth(0, 0.10f, above + wet * 0.12f));
      c = mix(c, style_.high, smooth(0.13f, 0.34f, above));
      c = mix(c, style_.shore * 1.1f, 0.7f * smooth(0.05f, 0.3f, -wet) * smooth(0.6f, 0.25f, latitude));
      // The neighbours reuse the bend of this place, which saves its noise and leaves only the
      // height to differ. The differences point downhill and tip the normal that way.
      const Vec3 steep{height - heightAt(d + Vec3{kNear, 0, 0}, bend),
                       height - heightAt(d + Vec3{0, kNear, 0}, bend), 0};
      slope = unit(normal + steep * (0.067f / kNear));
      // Large patches times fine grains, and only on low land: the lights thin out from 0.08 above
      // the sea and are gone at 0.2.
      night = style_.towns * smooth(0.06f, 0.42f, cloudy(d * 7.f, 3, seed + 50)) *
              smooth(0.12f, 0.5f, noise(d * 60.f, 5)) * smooth(0.2f, 0.08f, above);
    } else {
      c = mix(style_.sea * 2.6f + Vec3{0, 0.02f, 0.02f}, style_.sea, smooth(0, 0.22f, -above));
      gloss = ice > 0.4f ? 0 : 1;
    }
    // Sunlight is applied here; cracks, clefts and town lights come later, or they would go dark
    // on the night side.
    c = mix(c, style_.ice, ice) * (std::max(0.f, dot(slope, kSun)) * 2.5f * day);
    const float mirror = std::max(0.f, dot(normal, unit(kSun + Vec3{0, 0, 1})));
    c += Vec3{1, 0.92f, 0.8f} * (gloss * (0.9f * std::pow(mirror, 60.f) + 0.10f * std::pow(mirror, 9.f)));
    if (brightness(style_.cracks) > 0) {
      const float crack = smooth(0.86f, 0.97f, ridged(d * 2.6f + bend * 0.6f, 4, seed + 61));
      c += style_.cracks * (crack * 1.5f * smooth(-0.3f, 0.2f, cloudy(d * 1.8f, 3, seed + 62)));
    }
    if (brightness(style_.clefts) > 0) c = burst(c, d, bend);
    const float shadow = cloudAt(d + Vec3{kSun.x, kSun.y, 0} * 0.022f), cloud = cloudAt(d);
    c = mix(c * (1 - 0.55f * shadow), style_.cloud * ((std::max(0.f, sun) * 2.3f + 0.03f) * day),
            cloud * 0.94f);
    return c + Vec3{1.0f, 0.62f, 0.25f} * (night * smooth(0.04f, -0.18f, sun) * (1 - cloud) * 1.1f);
  }

  /// Wide clefts between large plates; narrow ones branch off them and end inside the plates. The ground is
  /// burnt beside them.
  Vec3 burst(Vec3 c, Vec3 d, Vec3 bend) const {
    const uint32_t seed = style_.seed;
    const Vec3 crooked =
        bend * 0.5f + Vec3{cloudy(d * 11, 4, seed + 63), cloudy(d * 11, 4, seed + 64), 0} * 0.16f;
    const float heat = smooth(-0.35f, 0.45f, cloudy(d * 1.7f, 3, seed + 62));
    const float wide = distanceToBorder(d * 2.4f + crooked, seed + 65),
                narrow = distanceToBorder(d * 7.f + crooked * 2.4f, seed + 66);
    const float open = 0.006f + 0.013f * heat, branch = smooth(0.34f, 0.04f, wide) * heat;
    // Full in the inner 40% of the cleft and gone at its edge. Branches add to it, so the sum is
    // capped below.
    const float core = smooth(open, 0.4f * open, wide) + branch * smooth(0.030f, 0.010f, narrow);
    const float glow = std::exp(-wide / (3.2f * open)) + 0.5f * branch * std::exp(-narrow / 0.07f);
    c = c * (1 - 0.6f * smooth(0.16f, 0.02f, wide));
    return c + style_.clefts * ((0.25f * glow + 1.6f * std::min(1.f, core)) * (0.15f + heat));
  }

  Vec3 bands(Vec3 d, float sun, float day) const {
    const uint32_t seed = style_.seed;
    const float wave = cloudy(Vec3{d.x * 1.2f, d.y * 6, d.z * 1.2f}, 5, seed) * 0.10f, y = d.y + wave;
    const float fine =
        cloudy(Vec3{d.x * 2 + cloudy(d * 7.f, 4, 3) * 0.8f, y * 16, d.z * 2}, 6, seed + 5, 0.55f);
    // The noise gets nothing but y, so the belts run round the planet; only wave and fine make
    // their edges uneven.
    const float band = 0.5f + 0.75f * noise({0, y * 7, 0.5f}, seed + 2) + fine * 0.55f;
    Vec3 c = mix(style_.sea, style_.land, smooth(0.2f, 0.8f, band));
    c = mix(c, style_.shore, smooth(0.62f, 1.0f, band + fine * 0.3f));
    c = mix(c, style_.high, smooth(0.3f, 0.7f, fine) * 0.5f);
    return c * (std::max(0.f, sun) * 2.4f * day);
  }

  PlanetStyle style_;
};

}  // namespace

Picture drawPlanet(const RecipeLine& line, int size, float radius) {
  const Planet planet{PlanetStyle(line)};
  Picture picture(size, size);
  inParallel(size, [&](int y) {
    for (int x = 0; x < size; ++x) {
      const auto placeOf = [&](float u, float v) {
        return Vec2{float(x) + u - float(size) / 2, float(y) + v - float(size) / 2} * (1 / radius);
      };
      // One ray is enough where the picture has no edge.
      const int rays = length(placeOf(0.5f, 0.5f)) < 0.95f ? 1 : 3;
      Vec3 inside, outside;
      int hits = 0;
      for (int ray = 0; ray < rays * rays; ++ray) {
        const Vec2 place =
            placeOf((float(ray % rays) + 0.5f) / float(rays), (float(ray / rays) + 0.5f) / float(rays));
        const float out = dot(place, place);
        if (out < 1) {
          // On a ball of radius 1 the place and its depth towards the viewer are already the
          // normal.
          inside += planet.at({place.x, place.y, std::sqrt(1 - out)});
          ++hits;
        } else {
          outside += planet.airAt(place);
        }
      }
      // With 6 of 9 rays on the disc, alpha is 0.67 and rest 0.33. Each side is averaged over its
      // own rays, then weighted by its share; the tests for hits and rest avoid a division by 0.
      const float alpha = float(hits) / float(rays * rays), rest = 1 - alpha;
      const Pixel disc = hits ? toPixel(inside * (1 / float(hits)), alpha) : Pixel{};
      // The glow counts only for the part of the pixel that the disc leaves free, or its rim is a bright
      // thread.
      const Pixel air =
          rest > 0 ? toPixel(exposed(outside * (1 / float(rays * rays - hits))), 1) * rest : Pixel{};
      // The glow covers by only a quarter of its brightest channel, so it mostly adds light to
      // what lies behind: 0.4 of glow adds 0.1 of cover.
      const float veil = 0.25f * std::max({air.r, air.g, air.b});
      picture.at(x, y) = {disc.r + air.r, disc.g + air.g, disc.b + air.b, std::min(1.f, alpha + veil)};
    }
  });
  return picture;
}

}  // namespace quennary
