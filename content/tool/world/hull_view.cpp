#include <array>

#include "content/tool/colour.h"
#include "content/tool/noise.h"
#include "content/tool/thread_pool.h"
#include "content/tool/world/hull.h"
#include "content/tool/world/light.h"

namespace quennary {
namespace {

constexpr float kExposure = 0.72f;

/// One picture of a model. Each ray goes down through the maps until it is inside a column; heights move it
/// up the screen, so it crosses the ground from front to back.
class Camera {
 public:
  Camera(const Hull& hull, const HullView& view)
      : hull_(hull),
        cosine_(std::cos(view.heading)),
        sine_(std::sin(view.heading)),
        rays_(view.rays),
        scale_(hull.length / 100 * view.scale),
        middle_(float(hull.side) / 2),
        step_(0.8f / (0.75f * hull.density)),
        ground_(hull.level) {
    const Vec2 key = turned({light_.key.x, light_.key.y}, cosine_, -sine_);
    key_ = {key.x, key.y, light_.key.z};
  }

  struct Sample {
    Vec3 colour, lamp;
    bool hit = false;
  };

  /// The height at which the rays of a pixel may first meet something; below the lowest if none does.
  float enter(float x, float y) const {
    // A pixel is several points of the map wide; the ceiling knows a whole block round each point.
    const float pixel = hull_.density / scale_;
    const float safe = std::max(1.f, Hull::kBlock - 1.5f - pixel) / (0.75f * hull_.density);
    float z = hull_.highest;
    while (z > hull_.lowest) {
      const Vec2 map = mapAt(x / scale_, y / scale_, z);
      const float highest = inside(map.x, map.y) ? ceiling(map.x, map.y) : -1e9f;
      if (z <= highest) break;
      z = std::max(z - safe, highest);
    }
    return z;
  }

  /// `x`, `y`: from the middle of the picture in pixels; `from`: as enter() says. `ray` chooses the point of
  /// the sun it looks at.
  Sample look(float x, float y, float from, int ray, uint32_t chance) const {
    Hit hit;
    if (!march(x / scale_, y / scale_, from, chance, hit)) return {};
    Sample sample = colourAt(hit, ray);
    sample.colour = exposed(sample.colour * kExposure);
    return sample;
  }

 private:
  struct Hit {
    float x, y, z;
  };

  Hull::Column column(float x, float y) const {
    const int left = int(x), up = int(y);
    const float u = x - float(left), v = y - float(up);
    const Hull::Column *a = &hull_.columns[hull_.index(left, up)], *b = a + hull_.side;
    return {mix(mix(a[0].bottom, a[1].bottom, u), mix(b[0].bottom, b[1].bottom, u), v),
            mix(mix(a[0].top, a[1].top, u), mix(b[0].top, b[1].top, u), v)};
  }
  float ceiling(float x, float y) const {
    return hull_.ceiling[size_t(int(y) / Hull::kBlock) * hull_.blocks + int(x) / Hull::kBlock];
  }
  bool inside(float x, float y) const {
    const float last = float(hull_.side - 3);
    return x >= 1 && y >= 1 && x <= last && y <= last;
  }

  Vec2 mapAt(float x, float y, float z) const {
    const float back = (y + 0.6f * (z - ground_)) / 0.8f;
    return {(x * cosine_ + back * sine_ - hull_.middle.x) * hull_.density + middle_ - 0.5f,
            (back * cosine_ - x * sine_ - hull_.middle.y) * hull_.density + middle_ - 0.5f};
  }

  bool march(float x, float y, float from, uint32_t chance, Hit& hit) const {
    const float start = step_ * share(chance), block = (Hull::kBlock - 1.5f) / (0.75f * hull_.density);
    float z = from + start;
    while (z > hull_.lowest) {
      const auto [mapX, mapY] = mapAt(x, y, z);
      if (!inside(mapX, mapY)) {
        z -= block;  // the border of the maps is empty
        continue;
      }
      const float highest = ceiling(mapX, mapY);
      if (z > highest + step_) {  // nothing here reaches the ray before it leaves the block
        z = std::max(z - block, highest + start);
        continue;
      }
      const auto [bottom, top] = column(mapX, mapY);
      if (z <= top && z >= bottom && top - bottom >= 1e-3f) {
        hit = {mapX, mapY, z};
        return true;
      }
      z -= step_;
    }
    return false;
  }

  bool sunlit(const Hit& hit, Vec3 normal, int ray) const {
    // Each ray of a pixel looks at its own point of the sun's disc: a soft shadow without grain.
    const int count = rays_ * rays_, point = (ray * 7 + 3) % count;
    const float n = float(rays_);
    const Vec3 towards = unit(
        key_ +
        Vec3{(float(point % rays_) + 0.5f) / n - 0.5f, (float(point / rays_) + 0.5f) / n - 0.5f, 0} * 0.20f);
    constexpr float kStride = 1.6f, kSkip = Hull::kBlock - 2;
    float x = hit.x + normal.x * 2.5f, y = hit.y + normal.y * 2.5f, z = hit.z + 0.45f;
    const float rise = towards.z / hull_.density;
    for (int i = 0; i < 90 && z < hull_.highest; ++i) {
      x += towards.x * kStride;
      y += towards.y * kStride;
      z += rise * kStride;
      if (!inside(x, y)) return true;
      if (z > ceiling(x, y)) {
        x += towards.x * kSkip;
        y += towards.y * kSkip;
        z += rise * kSkip;
        continue;
      }
      const size_t there = hull_.index(int(x), int(y));
      if (z < hull_.columns[there].top && z > hull_.columns[there].bottom) return false;
    }
    return true;
  }

  Sample colourAt(const Hit& hit, int ray) const {
    const size_t i = hull_.index(int(hit.x + 0.5f), int(hit.y + 0.5f));
    const Hull::Surface& surface = hull_.surface[i];
    const float below = hull_.columns[i].top - hit.z, wall = hull_.solid[i] ? smooth(0.5f, 1.2f, below) : 1;
    const Vec3 normal = unit(mix(surface.normal, surface.outward, wall));
    Vec3 colour = surface.colour;
    float open = surface.open;
    Vec3 lamp = surface.lamp;
    if (wall > 0) {
      colour = mix(colour, wallAt(hit, surface, below, wall, lamp), wall);
      open = mix(open, 0.75f, wall);
    }
    const Vec2 across = turned({normal.x, normal.y}, cosine_, sine_);
    const Environment around{open, sunlit(hit, normal, ray) ? 1.f : 0.f};
    const Vec3 light =
        shaded(colour, surface.rough, surface.metal, {across.x, across.y, normal.z}, around, light_);
    return {light * hull_.daylight + colour * surface.lit * 2.2f + lamp, lamp, true};
  }

  /// Walls are plated in courses, with rows of windows where the recipe asks for them.
  Vec3 wallAt(const Hit& hit, const Hull::Surface& surface, float below, float wall, Vec3& lamp) const {
    const float course = (hit.z - hull_.lowest) / (2 * hull_.windowSize) + 10,
                up = course - std::floor(course);
    const int row = int(course);
    Vec3 colour = surface.side * (up < 0.16f ? 0.45f : 0.72f + 0.12f * float(cellHash(row, 3, 1) & 1));
    if (brightness(hull_.windows) > 0 && below > 1 && up > 0.42f && up < 0.72f) {
      const float along =
          ((hit.y - middle_) * surface.outward.x - (hit.x - middle_) * surface.outward.y) / hull_.density +
          hull_.middle.y * surface.outward.x - hull_.middle.x * surface.outward.y;
      const float place = along / hull_.windowSize + 100, in = place - std::floor(place);
      const uint32_t hash = cellHash(int(place), row, 21);
      if (in > 0.25f && in < 0.75f) {
        if (share(hash) < 0.3f)
          lamp = mix(lamp, hull_.windows * (0.4f + 0.8f * share(scramble(hash))), wall);
        else
          colour = colour * 0.5f;
      }
    }
    lamp = lamp * (1 - 0.2f * wall);
    return colour;
  }

  const Hull& hull_;
  const Light light_;
  Vec3 key_;
  float cosine_, sine_;
  int rays_;
  float scale_, middle_, step_, ground_;
};

/// Lifts the contrast of neighbouring pixels inside the outline; the edge stays soft.
void sharpen(Picture& picture) {
  constexpr float kStrength = 0.45f;
  const Picture from = picture;
  for (int y = 1; y < from.height() - 1; ++y)
    for (int x = 1; x < from.width() - 1; ++x) {
      const Pixel here = from.at(x, y);
      if (here.a < 0.99f) continue;
      Pixel sum;
      float weight = 0;
      for (int v = -1; v <= 1; ++v)
        for (int u = -1; u <= 1; ++u) {
          const Pixel near = from.at(x + u, y + v);
          if (near.a <= 0.5f) continue;
          const float k = u && v ? 1 : u || v ? 2 : 4;
          sum = sum + near * (k / near.a);
          weight += k;
        }
      const auto lift = [&](float value, float average) {
        return unitRange(value + (value - average / weight) * kStrength);
      };
      picture.at(x, y) = {lift(here.r, sum.r), lift(here.g, sum.g), lift(here.b, sum.b), here.a};
    }
}

void softened(const std::vector<Vec3>& from, int width, int height, float radius, float strength,
              std::vector<Vec3>& to) {
  const int reach = int(radius * 3);
  std::vector<float> bell(size_t(reach) + 1);
  float all = 0;
  for (int i = 0; i <= reach; ++i) {
    bell[i] = std::exp(-0.5f * squared(float(i) / radius));
    all += i ? 2 * bell[i] : bell[i];
  }
  std::vector<Vec3> half(from.size());
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const Vec3 light = from[size_t(y) * width + x];
      if (light.x + light.y + light.z <= 0) continue;  // most of a ship is dark
      for (int i = std::max(-reach, -x); i <= std::min(reach, width - 1 - x); ++i)
        half[size_t(y) * width + x + i] += light * (bell[std::abs(i)] / all);
    }
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const Vec3 light = half[size_t(y) * width + x];
      if (light.x + light.y + light.z <= 0) continue;
      for (int i = std::max(-reach, -y); i <= std::min(reach, height - 1 - y); ++i)
        to[size_t(y + i) * width + x] += light * (strength * bell[std::abs(i)] / all);
    }
}

/// Halos add colour but no alpha, so one blend mode draws solid, soft and glowing parts.
void addHalos(Picture& picture, const std::vector<Vec3>& lamps, float scale, float strength) {
  std::vector<Vec3> halo(lamps.size());
  softened(lamps, picture.width(), picture.height(), 1.3f * scale, 0.35f, halo);
  softened(lamps, picture.width(), picture.height(), 3.6f * scale, 0.55f, halo);
  constexpr float kFaintest = 0.012f;  // below this only the picture's size would grow
  for (size_t i = 0; i < halo.size(); ++i) {
    const auto add = [&](float& channel, float light) {
      light = toDisplay(light * 0.55f * strength) - kFaintest;
      if (light > 0) channel = 1 - (1 - channel) * (1 - light);
    };
    Pixel& pixel = picture.pixels()[i];
    add(pixel.r, halo[i].x);
    add(pixel.g, halo[i].y);
    add(pixel.b, halo[i].z);
  }
}

}  // namespace

Picture drawHull(const Hull& hull, const HullView& view) {
  const int width = view.width ? view.width : int(float(hull.frame) * view.scale);
  const int height = view.height ? view.height : width;
  const float left = view.shift.x - float(width) / 2, top = view.shift.y - float(height) / 2;
  Picture picture(width, height);
  std::vector<Vec3> lamps(picture.pixels().size());
  const int count = view.rays * view.rays;
  inParallel(height, [&](int y) {
    const Camera camera(hull, view);
    for (int x = 0; x < width; ++x) {
      const float from = camera.enter(float(x) + 0.5f + left, float(y) + 0.5f + top);
      if (from <= hull.lowest) continue;
      Vec3 colour, lamp;
      int hits = 0;
      for (int ray = 0; ray < count; ++ray) {
        const float u = (float(ray % view.rays) + 0.5f) / float(view.rays);
        const float v = (float(ray / view.rays) + 0.5f) / float(view.rays);
        const Camera::Sample sample =
            camera.look(float(x) + u + left, float(y) + v + top, from, ray, cellHash(x, y, ray, 11));
        if (!sample.hit) continue;
        colour += sample.colour;
        lamp += sample.lamp;
        ++hits;
      }
      if (!hits) continue;
      picture.at(x, y) = toPixel(colour * (1 / float(hits)), float(hits) / float(count));
      lamps[size_t(y) * width + x] = lamp * (1 / float(count));
    }
  });
  sharpen(picture);
  if (view.glow > 0) addHalos(picture, lamps, view.scale, view.glow);
  return picture;
}

}  // namespace quennary
