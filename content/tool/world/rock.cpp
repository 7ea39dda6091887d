/*
 * Builds a rock once as maps over direction, then draws it at a given turn from those maps. Shape
 * answers with a radius for each direction; the Rock constructor samples it into radius_, takes
 * the bounds largest_ and reach_ from that, and makes the normals and colours of skin_ last. That
 * order matters, since bounds and skin read finished radii. draw only reads the maps: it turns the
 * view into the rock's space, marches rays down to the surface, looks for a shadow and shades what
 * it hits.
 */
#include "content/tool/world/rock.h"

#include "content/tool/colour.h"
#include "content/tool/noise.h"
#include "content/tool/thread_pool.h"
#include "content/tool/world/light.h"

namespace quennary {
namespace {

constexpr float kMissed = -1e9f;
constexpr float kLeap = 0.1f;  // of a ray, where no crystal is near

/// The shape as a function of direction: a ball cut by soft planes, with bumps, craters and shards.
class Shape {
 public:
  // Keeps a reference to the style, which must outlive the shape. The random draws have a fixed
  // order with the crystals last, so another number of crystals leaves the planes and craters of a
  // seed as they were.
  explicit Shape(const RockStyle& style) : style_(style) {
    SeededRandom chance(style.seed);
    stretch_ = {1 + style.stretch * (chance.next() - 0.3f) * 2,
                1 + style.stretch * (chance.next() - 0.5f) * 2, 1 - style.stretch * chance.next()};
    for (int i = 0; i < 26; ++i) planes_.push_back({chance.direction(), 0.74f + 0.26f * chance.next()});
    for (int i = 0; i < 16; ++i) {
      const Vec3 middle = chance.direction();
      craters_.push_back({middle, 0.08f + 0.34f * squared(chance.next())});
    }
    for (int i = 0; i < style.crystals; ++i) addCrystal(chance);
  }

  struct Point {
    float radius;
    float shard;  ///< 1 on a crystal, with facets by number: 0 on the rock
  };
  // A crystal is a convex body around the middle, so a ray from there leaves it through the
  // nearest plane it faces, at distance / facing. The longest crystal wins, and shows only where
  // it rises above the stone.
  Point at(Vec3 d) const {
    const float stone = stoneAt(d);
    float shard = 0;
    int facet = 0;
    for (const Crystal& crystal : crystals_) {
      float reach = 1e9f;
      int nearest = 0;
      for (size_t i = 0; i < crystal.sides.size(); ++i) {
        const float facing = dot(d, crystal.sides[i].normal);
        if (facing > 1e-3f && crystal.sides[i].distance / facing < reach) {
          reach = crystal.sides[i].distance / facing;
          nearest = int(i);
        }
      }
      // Where no plane closes the crystal nearby, reach stays huge, and the limit of 3 drops it.
      if (reach < 3 && reach > shard) {
        shard = reach;
        facet = nearest;
      }
    }
    // The facet number is scattered so that neighbours differ in brightness: facet 1 gives 3 and
    // so 0.775, facet 2 gives 6 and 1, facet 3 gives 2 and 0.7.
    return shard > stone ? Point{shard, 0.55f + 0.45f * float(facet * 3 % 7) / 6} : Point{stone, 0};
  }

 private:
  struct Plane {
    Vec3 normal;
    float distance;
  };
  struct Crater {
    Vec3 middle;
    float size;
  };
  struct Crystal {
    std::vector<Plane> sides;
  };

  float stoneAt(Vec3 d) const {
    constexpr float kSharp = 26;
    // The sum makes a soft minimum over the planes. This first term acts as a plane at 1.15 in
    // every direction: it caps the radius and keeps the logarithm away from zero.
    float sum = std::exp(-kSharp * 1.15f);
    for (const Plane& plane : planes_) {
      const float facing = dot(d, plane.normal);
      // Planes seen more steeply would divide by almost nothing, and they are too far out to
      // matter: 0.74 / 0.2 is 3.7, well beyond 1.15.
      if (facing > 0.2f) sum += std::exp(-kSharp * plane.distance / facing);
    }
    float r = mix(1.f, -std::log(sum) / kSharp, style_.facet) * length(d * stretch_);
    r += 0.11f * cloudy(d * 1.7f, 3, style_.seed) + 0.055f * cloudy(d * 5.f, 4, style_.seed + 5) -
         0.05f * ridged(d * 3.1f, 3, style_.seed + 3);
    for (const Crater& crater : craters_) {
      const float facing = dot(d, crater.middle);
      // A cheap test before the arc cosine. With noise between -1 and 1 a crater ends within 1.5 /
      // 0.85 = 1.76 sizes, so a cut at 2 takes nothing from it.
      if (facing < std::cos(crater.size * 2.f)) continue;
      const float out = std::acos(std::min(1.f, facing)) / crater.size * (1 + 0.15f * noise(d * 6.f, 4));
      if (out > 1.5f) continue;
      // The bowl is 0.34 deep in the middle and climbs to a rim of 0.09 at out = 1. The outer
      // slope starts at the same 0.09 and reaches 0 at 1.5, so no step shows.
      const float height = out < 1 ? (out * out - 1) * 0.34f + 0.09f * smooth(0.7f, 1, out)
                                   : 0.09f * (1 - smooth(1, 1.5f, out));
      r += height * crater.size * style_.crater;
    }
    return r;
  }

  /// A six-sided column with a slanted point.
  void addCrystal(SeededRandom& chance) {
    const Vec3 axis = chance.direction();
    // The helper axis changes near the poles, where a cross product with z would shrink to
    // nothing.
    const Vec3 side = unit(cross(axis, std::fabs(axis.z) < 0.8f ? Vec3{0, 0, 1} : Vec3{1, 0, 0}));
    const Vec3 other = cross(axis, side);
    const float width = chance.next(0.12f, 0.24f), tip = 0.98f + style_.shard * chance.next(0.2f, 1.f);
    Crystal crystal;
    crystal.sides.push_back({axis * -1.f, 0.1f});  // it grows one way only
    for (int i = 0; i < 6; ++i) {
      const Vec2 turn = direction(float(i) * kPi / 3 + chance.next() * 0.2f);
      const Vec3 out = side * turn.x + other * turn.y;
      crystal.sides.push_back({out, width * chance.next(0.85f, 1.15f)});
      const Vec3 slope = unit(axis + out * (i % 2 ? 0.7f : 1.1f));
      // This distance is the projection of axis * tip on the normal, so all six slopes meet in
      // that one point.
      crystal.sides.push_back({slope, tip * dot(axis, slope)});
    }
    crystals_.push_back(std::move(crystal));
  }

  const RockStyle& style_;
  Vec3 stretch_;
  std::vector<Plane> planes_;
  std::vector<Crater> craters_;
  std::vector<Crystal> crystals_;
};

}  // namespace

RockStyle rockStyle(const RecipeLine& line) {
  RockStyle style;
  style.seed = uint32_t(line.whole("seed", 1));
  style.colour = colourOf(line.rgb("colour", 0x8A8078));
  style.dark = colourOf(line.rgb("dark", 0x3A3632));
  style.vein = colourOf(line.rgb("vein", 0xC9653A));
  // From here on, an absent word keeps the default in RockStyle. The three colours have none there
  // and get theirs above.
  style.veins = line.number("veins", style.veins);
  style.glow = line.number("glow", style.glow);
  style.facet = line.number("facet", style.facet);
  style.crater = line.number("crater", style.crater);
  style.rough = line.number("rough", style.rough);
  style.metal = line.number("metal", style.metal);
  style.stretch = line.number("stretch", style.stretch);
  style.crystals = line.whole("crystals", style.crystals);
  style.shard = line.number("shard", style.shard);
  return style;
}

Rock::Rock(const RockStyle& style) : style_(style) {
  const Shape shape(style_);
  CubeMap<float> shards;
  constexpr int kSide = CubeMap<float>::kRows / 6;
  // Each task writes only its own row and the shape is only read, so the rows need no lock.
  inParallel(CubeMap<float>::kRows, [&](int row) {
    for (int x = 0; x < kSide; ++x) {
      const Shape::Point point = shape.at(CubeMap<float>::directionOf(row, x));
      radius_.at(row, x) = point.radius;
      shards.at(row, x) = point.shard;
    }
  });
  largest_ = *std::max_element(radius_.values().begin(), radius_.values().end());
  // Spreads every radius to the coarse cells up to kLeap away, so that a ray above reach_ may leap
  // that far without passing through a shard. It runs on one thread because several directions
  // write to the same cell.
  for (int row = 0; row < CubeMap<float>::kRows; ++row)
    for (int x = 0; x < kSide; ++x)
      for (const float u : {-kLeap, 0.f, kLeap})
        for (const float v : {-kLeap, 0.f, kLeap}) {
          const Vec3 d = CubeMap<float>::directionOf(row, x);
          const Vec3 side = std::fabs(d.z) < 0.7f ? Vec3{-d.y, d.x, 0} : Vec3{0, -d.z, d.y};
          float& reach = reach_.cell(d + side * u + cross(d, side) * v);
          reach = std::max(reach, radius_.at(row, x));
        }

  inParallel(CubeMap<float>::kRows, [&](int row) {
    for (int x = 0; x < kSide; ++x) {
      const Vec3 d = CubeMap<float>::directionOf(row, x);
      const Vec3 side = unit(cross(d, std::fabs(d.z) < 0.9f ? Vec3{0, 0, 1} : Vec3{1, 0, 0}));
      const Vec3 other = cross(d, side);
      const auto surface = [&](Vec3 to) {
        to = unit(to);
        return to * radius_.towards(to);
      };
      constexpr float kNear = 0.007f;
      const Vec3 normal = unit(cross(surface(d + side * kNear) - surface(d - side * kNear),
                                     surface(d + other * kNear) - surface(d - other * kNear)));
      float around = 0;
      for (int i = 0; i < 6; ++i) {
        const Vec2 turn = direction(float(i) * kPi / 3) * 0.09f;
        around += radius_.towards(d + side * turn.x + other * turn.y) / 6;
      }
      Skin& skin = skin_.at(row, x);
      // The sign of the cross product is not relied on: a normal that points into the rock is
      // turned round.
      skin.normal = dot(normal, d) < 0 ? normal * -1.f : normal;
      // Positive on a bump and negative in a dip: a point 0.02 above the mean of its six
      // neighbours gets 0.44. The stone below is lightened or darkened by it, and draw dims the
      // surroundings with it.
      skin.hollow = (radius_.at(row, x) - around) * 22;
      const float shard = shards.at(row, x);
      if (shard > 0) {
        skin.colour = style_.vein * (0.35f + 0.6f * shard);
        skin.glow = style_.vein * (style_.glow * shard * shard * 0.8f);
        skin.gloss = 1;
        continue;
      }
      const float patches = cloudy(d * 3.f, 5, style_.seed + 40),
                  grains = cloudy(d * 14.f, 3, style_.seed + 50);
      const Vec3 stone = mix(style_.dark, style_.colour, unitRange(0.55f + patches * 1.1f + grains * 0.5f)) *
                         (1 + unitRange(skin.hollow) * 0.7f - unitRange(-skin.hollow) * 0.5f);
      // Veins run where noise crosses zero, and only in patches.
      const Vec3 bent = d * 2.2f + Vec3{cloudy(d * 4.f, 3, 3), cloudy(d * 4.f, 3, 8), 0} * 0.5f;
      // The first factor is a full line below 0.018 that is gone at 0.05. The second picks the
      // patches: at veins = 1 it adds 0.35, so even noise of 0 passes the upper threshold of 0.30.
      const float vein =
          (1 - smooth(0.018f, 0.05f, std::fabs(cloudy(bent, 3, style_.seed + 60)))) *
          smooth(0.05f, 0.30f, cloudy(d * 1.5f, 3, style_.seed + 70) + (style_.veins - 0.5f) * 0.7f);
      skin.colour = mix(stone, style_.vein, vein * 0.9f);
      skin.glow = style_.vein * (vein * style_.glow);
    }
  });
}

Picture Rock::draw(float turn, int size, float radius, int rays) const {
  const Light light;
  const Vec3 axis = unit({0.35f, 0.85f, 0.38f});
  const float cosine = std::cos(turn), sine = std::sin(turn);
  // Rotation about the axis by Rodrigues' formula; `way` is 1 from the rock's space to the
  // viewer's and -1 for the way back.
  const auto turned = [&](Vec3 p, float way) {
    return p * cosine + cross(axis, p) * (sine * way) + axis * (dot(axis, p) * (1 - cosine));
  };
  // Everything is looked up in the rock's own space.
  const Vec3 right = turned({1, 0, 0}, -1), down = turned({0, 0.8f, -0.6f}, -1), near = turned(kViewer, -1);
  // Follows a ray from `from` on until it is that close above the rock, and tells how near that is to the
  // viewer.
  const auto approach = [&](float u, float v, float from, float close) {
    // Outside the bounding ball this is 0, so the loop never starts and the ray counts as missed.
    const float enter = std::sqrt(std::max(0.f, largest_ * largest_ - u * u - v * v));
    const Vec3 start = right * u + down * v;
    float t = std::min(enter, from);
    for (int i = 0; i < 160 && t > -enter; ++i) {
      const Vec3 p = start + near * t;
      const float out = length(p), above = out - radius_.towards(p);
      if (above < close) return t;
      // Or rays would step over a thin shard.
      const float longest = !style_.crystals ? 1 : out > reach_.cell(p) ? kLeap : 0.03f;
      // The gap is measured along the radius and is no true distance to the surface, so only half
      // of it is taken. The lower bound keeps a grazing ray moving.
      t -= std::clamp(above * 0.5f, 0.005f, longest);
    }
    return kMissed;
  };
  const auto place = [&](int pixel, float part) { return (float(pixel) + part - float(size) / 2) / radius; };
  Picture picture(size, size);
  inParallel(size, [&](int y) {
    for (int x = 0; x < size; ++x) {
      // The rays of a pixel go most of the way together, except beside thin shards.
      const float from =
          style_.crystals ? largest_ : approach(place(x, 0.5f), place(y, 0.5f), largest_, 2 / radius);
      // The shared ray stops two pixels above the rock, a margin that keeps pixels whose centre
      // just misses the edge.
      if (from == kMissed) continue;
      Vec3 colour;
      int hits = 0;
      for (int ray = 0; ray < rays * rays; ++ray) {
        const float u = place(x, (float(ray % rays) + 0.5f) / float(rays)),
                    v = place(y, (float(ray / rays) + 0.5f) / float(rays));
        const float t = approach(u, v, from, 0.004f);
        if (t == kMissed) continue;
        const Vec3 p = right * u + down * v + near * t;
        const Skin skin = skin_.towards(p);
        const uint32_t chance = cellHash(x, y, ray);
        // Each ray sees a slightly different sun, which softens the shadow's edge; the hash makes
        // it the same on every run.
        const Vec3 sun =
            unit(light.key + Vec3{share(chance) - 0.5f, share(scramble(chance)) - 0.5f, 0} * 0.12f);
        const Vec3 towards = turned(sun, -1) * 0.05f;
        // Starts a little off the surface, or the point would shade itself. The 26 steps of 0.05
        // look 1.3 units towards the sun.
        Vec3 shadow = p + skin.normal * 0.03f;
        float lit = dot(towards, skin.normal) > 0;
        for (int i = 0; i < 26 && lit > 0; ++i) {
          shadow += towards;
          const float out = length(shadow);
          if (out > largest_) break;
          if (out < radius_.towards(shadow)) lit = 0;
        }
        const float rough = mix(style_.rough, 0.16f, skin.gloss);
        const Environment around{unitRange(0.8f + skin.hollow * 0.5f), lit};
        const Vec3 seen =
            shaded(skin.colour, rough, style_.metal, unit(turned(skin.normal, 1)), around, light);
        colour += exposed((seen + skin.glow) * 0.72f);
        ++hits;
      }
      // The colour is the mean of the hits alone, so an edge does not darken: 3 hits of 9 rays
      // give their own mean with an alpha of a third.
      if (hits) picture.at(x, y) = toPixel(colour * (1 / float(hits)), float(hits) / float(rays * rays));
    }
  });
  return picture;
}

}  // namespace quennary
