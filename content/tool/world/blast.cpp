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

/// A fire ball of a dozen growing lobes: one ball of noise would look like a boiling sun.
class Blast {
 public:
  Blast(const RecipeLine& line, int size)
      : size_(float(size)),
        seed_(uint32_t(line.whole("seed", 5))),
        heat_(heatOf(line)),
        glow_(mix(heat_[1], heat_[2], 0.3f)),
        smoke_(line.number("smoke", 1)) {
    Chance chance(seed_);
    for (Spark& spark : sparks_)
      spark = {direction(chance.next() * 2 * kPi), 0.35f + 0.65f * std::sqrt(chance.next()),
               chance.next(0.5f, 1.5f)};
    for (size_t i = 0; i + 1 < lobes_.size(); ++i) {
      const Vec2 out = direction((float(i) + 0.5f * chance.next()) * 6 * kPi / float(lobes_.size() - 1));
      const float distance = 0.30f + 0.55f * chance.next();
      lobes_[i] = {out * distance, 0.36f + 0.30f * chance.next(), 0.25f * chance.next()};
    }
    lobes_.back() = {{0, 0}, 0.85f, 0};
  }

  Picture draw(float t) const {
    const int side = int(size_);
    Picture picture(side, side);
    const float grown = 1 - squared(1 - t) * (1 - t), radius = size_ * (0.05f + 0.33f * grown);
    for (int y = 0; y < picture.height(); ++y)
      for (int x = 0; x < picture.width(); ++x) {
        const Vec2 place = Vec2{float(x) + 0.5f, float(y) + 0.5f} - Vec2{size_ / 2, size_ / 2};
        const float out = length(place) / (size_ * 0.47f), edge = smooth(1.0f, 0.93f, out);
        if (edge <= 0) continue;
        const Pixel body = fire(place * (1 / radius), t, grown);
        const Vec3 light = lightAt(place, out, t);
        picture.at(x, y) = Pixel{std::min(1.f, body.r + light.x), std::min(1.f, body.g + light.y),
                                 std::min(1.f, body.b + light.z), body.a} *
                           edge;
      }
    return picture;
  }

 private:
  struct Lobe {
    Vec2 middle;
    float radius, late;
  };
  struct Spark {
    Vec2 towards;
    float speed, width;
  };

  Pixel fire(Vec2 p, float t, float grown) const {
    const Vec3 q{p.x, p.y, t * 0.9f + float(seed_) * 0.37f};
    const Vec2 bend{cloudy(q * 1.3f, 4, seed_), cloudy(q * 1.3f, 4, seed_ + 7)};
    float density = 0, hot = 0;
    Vec2 facing;
    for (const Lobe& lobe : lobes_) {
      if (t < lobe.late * 0.5f) continue;
      const float age = unitRange((t - lobe.late) / (1 - lobe.late) + 0.05f);
      const float radius = lobe.radius * (0.65f + 0.5f * age);
      const Vec2 off = p + bend * 0.40f - lobe.middle * (0.5f + 0.6f * grown);
      const float inside = 1 - dot(off, off) / squared(radius);
      if (inside <= density) continue;
      density = inside;
      facing = off * (1 / radius);
      hot = 1 - age;
    }
    if (density <= 0) return {};
    const float grain = cloudy(q * 3.1f + Vec3{bend.x, bend.y, 0}, 5, seed_ + 3, 0.58f);
    const float crest = ridged(q * 2.4f + Vec3{bend.x, bend.y, t}, 4, seed_ + 5);
    const float solid =
        smooth(0.02f, 0.46f, density * 1.15f + grain * 0.85f * std::min(1.f, density * 5) - t * 0.10f) *
        smooth(1.0f, 0.60f, t);
    const float heat =
        unitRange(hot * 1.30f - 0.42f + 0.55f * smooth(0.0f, 0.8f, density) + grain * 0.55f * (0.3f + t) +
                  (crest - 0.5f) * 0.55f * std::min(1.f, t * 3) - 0.50f * t);
    const float lit = 0.55f + 0.45f * unitRange(0.3f - facing.x * 0.7f - facing.y * 0.5f);
    const Vec3 smoke = mix(Vec3{0.075f, 0.075f, 0.09f}, Vec3{0.30f, 0.27f, 0.26f},
                           unitRange(lit * (0.4f + grain + crest * 0.5f)));
    const float burns = smooth(0.04f, 0.34f, heat);
    const float cover = solid * mix(0.72f * smoke_ * smooth(1.0f, 0.5f, t), 0.95f, burns);
    const Vec3 colour = mix(smoke, flame(heat_, heat), burns) * cover;
    return {colour.x, colour.y, colour.z, cover};
  }

  /// The flash at the start, the ring that runs outwards, and sparks.
  Vec3 lightAt(Vec2 place, float out, float t) const {
    Vec3 light =
        glow_ * (bell(out - 0.12f - 0.82f * std::sqrt(t), 0.010f + 0.045f * t) * 0.30f * squared(1 - t));
    light += mix(Vec3{1, 1, 1}, glow_, 0.55f) *
             (std::exp(-out * out * 9) * squared(unitRange(1 - t * 2.8f)) * 0.9f);
    light += glow_ * (std::exp(-out * out * 4.5f) * 0.34f * squared(1 - t));
    for (const Spark& spark : sparks_) {
      const Vec2 off = place - spark.towards * (size_ * 0.456f * spark.speed * (1 - squared(1 - t)));
      const float along = dot(off, spark.towards), aside = off.x * spark.towards.y - off.y * spark.towards.x;
      const float reach = size_ * (0.008f + 0.05f * (1 - t) * spark.speed);
      if (std::fabs(aside) < 3 && std::fabs(along) < reach * 2.5f)
        light += heat_[2] * (bell(aside, 0.8f * spark.width) * bell(along, reach) * (1 - t) * 1.1f);
    }
    return light;
  }

  float size_;
  uint32_t seed_;
  Heat heat_;
  Vec3 glow_;
  float smoke_;
  std::array<Lobe, 12> lobes_;
  std::array<Spark, 40> sparks_;
};

}  // namespace

void drawBlastLine(const RecipeLine& line, Sheet& sheet) {
  const int size = line.whole("size", 180), count = line.whole("frames", 16);
  const Blast blast(line, size);
  sheet.frames(line, count, [&](int i) { return blast.draw((float(i) + 0.5f) / float(count) * 0.93f); });
}

}  // namespace quennary
