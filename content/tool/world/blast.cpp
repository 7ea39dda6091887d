#include <array>

#include "content/tool/noise.h"
#include "content/tool/world/drawings.h"
#include "content/tool/world/paint.h"

namespace quennary {
namespace {

/// From smoke over embers and flame to the white heart.
using Heat = std::array<Vec3, 4>;

Heat heatOf(const RecipeLine& line) {
  const std::string fuel = line.text("fuel", "fire");
  if (fuel == "fire")
    return {{{0.16f, 0.02f, 0.01f}, {0.94f, 0.34f, 0.07f}, {1.0f, 0.74f, 0.30f}, {1, 0.97f, 0.86f}}};
  if (fuel == "plasma")
    return {{{0.01f, 0.03f, 0.16f}, {0.08f, 0.36f, 0.94f}, {0.32f, 0.74f, 1.0f}, {0.90f, 0.98f, 1}}};
  if (fuel == "hive")
    return {{{0.10f, 0.01f, 0.12f}, {0.74f, 0.08f, 0.62f}, {1.0f, 0.42f, 0.72f}, {1, 0.93f, 0.80f}}};
  if (fuel == "acid")
    return {{{0.03f, 0.08f, 0.01f}, {0.26f, 0.66f, 0.06f}, {0.72f, 0.96f, 0.28f}, {0.97f, 1, 0.84f}}};
  line.fail("fuel is fire, plasma, hive or acid");
}

Vec3 flame(const Heat& heat, float t) {
  if (t > 0.72f) return mix(heat[2], heat[3], (t - 0.72f) / 0.28f);
  if (t > 0.38f) return mix(heat[1], heat[2], (t - 0.38f) / 0.34f);
  return mix(heat[0], heat[1], t / 0.38f);
}

/// A cloud of burning gas that rolls outwards, cools from its skin inwards and leaves smoke. It is looked
/// through step by step: only then do billows hide one another and glow from within.
class Blast {
 public:
  Blast(const RecipeLine& line, int size)
      : size_(float(size)),
        seed_(uint32_t(line.whole("seed", 5))),
        heat_(heatOf(line)),
        glow_(mix(heat_[1], heat_[2], 0.3f)),
        smoke_(line.number("smoke", 1)) {
    SeededRandom chance(seed_);
    for (Spark& spark : sparks_)
      spark = {direction(chance.next() * 2 * kPi), 0.30f + 0.70f * std::sqrt(chance.next()),
               chance.next(0.5f, 1.5f)};
  }

  Picture draw(float t) const {
    const int side = int(size_);
    Picture picture(side, side);
    const float grown = 1 - squared(1 - t) * (1 - t), radius = size_ * (0.05f + 0.33f * grown);
    inParallel(side, [&](int y) {
      for (int x = 0; x < side; ++x) {
        const Vec2 place = Vec2{float(x) + 0.5f, float(y) + 0.5f} - Vec2{size_ / 2, size_ / 2};
        const float out = length(place) / (size_ * 0.48f), edge = smooth(1.0f, 0.90f, out);
        if (edge <= 0) continue;
        const Pixel body = fire(place * (1 / radius), t);
        const Vec3 light = lightAt(place, out, t, 1 - 0.8f * body.a);
        picture.at(x, y) = Pixel{std::min(1.f, body.r + light.x), std::min(1.f, body.g + light.y),
                                 std::min(1.f, body.b + light.z), body.a} *
                           edge;
      }
    });
    return picture;
  }

 private:
  struct Spark {
    Vec2 towards;
    float speed, width;
  };
  static constexpr float kReach = 1.42f;  ///< nothing burns further out, in radii

  /// How thick the gas is. Billows are round outside and meet in sharp folds; the heart empties first, and
  /// what is left of the shell tears.
  float gas(Vec3 p, float t, int layers) const {
    const float out = length(p);
    if (out > kReach) return 0;
    // Slanted, or the noise's own grid would square the ball.
    Vec3 at = Vec3{0.64f * p.x + 0.60f * p.y - 0.48f * p.z, 0.80f * p.y - 0.48f * p.x + 0.36f * p.z,
                   0.60f * p.x + 0.80f * p.z} *
                  1.05f +
              Vec3{float(seed_) * 3.7f, t * 0.35f, t * 0.25f};
    const float lobes = 0.40f * noise(at * 1.2f, seed_ + 71);
    float billows = 0, weight = 1;
    for (int i = 0; i < layers; ++i) {
      billows += weight * std::fabs(noise(at, seed_ + uint32_t(i) * 13));
      weight *= 0.50f;
      at = at * 2.1f + Vec3{2.3f, 5.1f, 1.9f};
    }
    return 0.70f - out - squared(std::max(0.f, out - 0.8f)) * 2.5f + lobes + 0.85f * billows -
           t * t * (1.35f - 1.15f * out + 0.5f * t);
  }

  Pixel fire(Vec2 p, float t) const {
    const float half = std::sqrt(std::max(0.f, kReach * kReach - dot(p, p)));
    if (half <= 0) return {};
    constexpr int kSteps = 32;
    constexpr float kStep = 2 * kReach / kSteps;
    const Vec3 sun = unit({-0.66f, -0.34f, 0.66f});
    const float thin = smooth(1.0f, 0.5f, t);
    Vec3 colour;
    float clear = 1;
    for (float z = half - kStep * 0.5f; z > -half && clear > 0.03f; z -= kStep) {
      const Vec3 at{p.x, p.y, z};
      const float thick = gas(at, t, 5);
      if (thick <= 0) continue;
      const float cover = 1 - std::exp(-std::min(thick * 3, 1.f) * (16 * thin + 2) * kStep);
      // Hot where it is thick and in veins that run through it; the skin goes dark first.
      const Vec3 q = at * 1.7f + Vec3{t, float(seed_), -t};
      const float veins =
          noise(q, seed_ + 5) + 0.6f * noise(q * 2.2f, seed_ + 6) + 0.35f * noise(q * 5.1f, seed_ + 7);
      const float heat =
          unitRange(1.12f - 1.70f * t + 1.1f * std::min(thick, 0.6f) + 1.15f * veins * (0.45f + t));
      const float burns = smooth(0.03f, 0.30f, heat);
      Vec3 here = flame(heat_, heat);
      if (burns < 1) {  // soot: lit by the sun, and from within by what still burns
        const float shade = std::exp(-4.0f * std::max(0.f, gas(at + sun * 0.25f, t, 2)));
        const Vec3 soot = glow_ * 0.05f + Vec3{0.17f, 0.16f, 0.18f} * shade +
                          glow_ * (0.32f * unitRange(1 - length(at)) * (1 - t));
        here = mix(soot, here, burns);
      }
      const float part = cover * clear * mix(smoke_ * thin, 1, burns);
      colour += here * part;
      clear -= part;
    }
    return {std::min(1.f, colour.x), std::min(1.f, colour.y), std::min(1.f, colour.z), unitRange(1 - clear)};
  }

  /// The flash at the start, the ring that runs outwards, and sparks where the fire leaves the view `free`.
  Vec3 lightAt(Vec2 place, float out, float t, float free) const {
    Vec3 light =
        glow_ * (bell(out - 0.10f - 0.86f * std::sqrt(t), 0.012f + 0.05f * t) * 0.34f * squared(1 - t));
    light += mix(Vec3{1, 1, 1}, glow_, 0.55f) *
             (std::exp(-out * out * 8) * squared(unitRange(1 - t * 2.8f)) * 1.0f);
    light += glow_ * (std::exp(-out * out * 4.0f) * 0.42f * squared(1 - t));
    for (const Spark& spark : sparks_) {
      const Vec2 off = place - spark.towards * (size_ * 0.462f * spark.speed * (1 - squared(1 - t)));
      const float along = dot(off, spark.towards), aside = off.x * spark.towards.y - off.y * spark.towards.x;
      const float reach = size_ * (0.010f + 0.06f * (1 - t) * spark.speed);
      if (std::fabs(aside) < 4 && along < reach && along > -reach * 3)  // a head with a fading tail
        light += heat_[2] * (bell(aside, 0.95f * spark.width) * (1 - t) * 1.25f * free *
                             (along > 0 ? bell(along, reach * 0.4f) : unitRange(1 + along / (reach * 3))));
    }
    return light;
  }

  float size_;
  uint32_t seed_;
  Heat heat_;
  Vec3 glow_;
  float smoke_;
  std::array<Spark, 46> sparks_;
};

}  // namespace

void drawBlastLine(const RecipeLine& line, Sheet& sheet) {
  const int size = line.whole("size", 180), count = line.whole("frames", 16);
  const Blast blast(line, size);
  sheet.frames(line, count, [&](int i) { return blast.draw((float(i) + 0.5f) / float(count) * 0.93f); });
}

}  // namespace quennary
