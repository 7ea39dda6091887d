#include "content/tool/colour.h"
#include "content/tool/noise.h"
#include "content/tool/thread_pool.h"
#include "content/tool/world/drawings.h"
#include "content/tool/world/light.h"
#include "content/tool/world/solid.h"

namespace quennary {
namespace {

enum class Part { shell, glass, dark, trim, lamp };

/// Somebody in a helmet, from the chest up: x to the side, y up, z towards the viewer. Faces are never shown,
/// for computed ones rarely convince. Heavy square suits and smooth round ones.
class Pilot {
 public:
  explicit Pilot(const RecipeLine& line)
      : square_(line.has("square")),
        slim_(line.number("slim", 1)),
        seed_(uint32_t(line.whole("seed", 1))),
        colours_{colourOf(line.rgb("shell", 0x8A7F75)), colourOf(line.rgb("glass", 0x0A1A24)),
                 colourOf(line.rgb("dark", 0x26282F)), colourOf(line.rgb("trim", 0xD6301A)),
                 colourOf(line.rgb("lamp", 0xFF8A3A))} {}

  struct Hit {
    float distance;
    Part part;
  };

  Hit at(Vec3 p) const {
    p.x *= slim_;
    const Vec3 head = p - Vec3{0, 0.18f, 0};
    Hit hit = helmet(head);
    const auto take = [&](float distance, Part part) {
      if (distance < hit.distance) hit = {distance, part};
    };
    const float side = std::fabs(p.x);
    const Vec3 ear = Vec3{side, head.y, head.z} - Vec3{0.60f, -0.05f, -0.05f};
    take(tube(ear, square_ ? 0.17f : 0.15f, 0.07f) - 0.02f, Part::dark);
    take(tube(ear, 0.07f, 0.095f) - 0.01f, Part::lamp);
    // Neck and collar.
    const Vec3 neck = p - Vec3{0, -0.50f, -0.04f};
    const float round = std::sqrt(neck.x * neck.x + neck.z * neck.z);
    take(std::max(round - 0.40f, std::fabs(neck.y) - 0.26f), Part::dark);
    take(std::sqrt(squared(round - 0.46f) + squared(neck.y + 0.08f) * 0.8f) - 0.10f, Part::shell);
    // Chest, shoulder pads, breast plates and a lamp.
    const Vec3 half{side, p.y, p.z};
    take(melted(ellipsoid(p - Vec3{0, -1.16f, -0.02f}, {0.86f, 0.66f, 0.46f}),
                ellipsoid(half - Vec3{0.84f, -0.98f, -0.05f}, {0.42f, 0.40f, 0.40f}), 0.10f),
         Part::dark);
    take(ellipsoid(half - Vec3{0.93f, -1.55f, -0.05f}, {0.29f, 0.80f, 0.32f}), Part::dark);  // arms
    const Vec3 pad = half - Vec3{0.82f, -0.84f, -0.02f};
    if (square_)
      take(roundBox({pad.x * 0.95f - pad.y * 0.30f, pad.x * 0.30f + pad.y * 0.95f, pad.z},
                    {0.30f, 0.10f, 0.30f}, 0.07f),
           pad.x > 0.12f && pad.x < 0.24f ? Part::trim : Part::shell);
    else {  // two shells, one below the other, that slant outwards
      const float slant = pad.y * 0.88f + pad.x * 0.47f;
      take(std::max(ellipsoid(pad, {0.49f, 0.37f, 0.43f}), -(slant - 0.02f)),
           slant < 0.10f ? Part::trim : Part::shell);
      take(std::max({ellipsoid(pad, {0.46f, 0.45f, 0.40f}), -(slant + 0.15f), slant + 0.01f}), Part::shell);
    }
    const float plate =
        std::max(ellipsoid(p - Vec3{0, -1.14f, 0.03f}, {0.80f, 0.62f, 0.49f}),
                 square_ ? std::fabs(side - 0.27f) - 0.21f : side + (p.y + 1.0f) * 0.35f - 0.40f);
    take(std::max(plate, p.y + 0.66f), Part::shell);
    take(roundBox(p - Vec3{square_ ? 0.27f : 0, -0.98f, 0.50f}, {0.05f, 0.03f, 0.03f}, 0.01f), Part::lamp);
    hit.distance *= 0.8f / std::max(1.f, slim_);
    return hit;
  }

  Vec3 colour(Part part) const { return colours_[size_t(part)]; }
  uint32_t seed() const { return seed_; }

 private:
  Hit helmet(Vec3 p) const {
    const float side = std::fabs(p.x);
    const float shell =
        square_ ? melted(roundBox(p - Vec3{0, 0.05f, -0.04f}, {0.26f, 0.24f, 0.32f}, 0.30f),
                         roundBox(p - Vec3{0, -0.30f, 0.20f}, {0.20f, 0.14f, 0.24f}, 0.12f), 0.12f)
                : melted(ellipsoid(p, {0.56f, 0.62f, 0.68f}),
                         ellipsoid(p - Vec3{0, -0.34f, 0.24f}, {0.30f, 0.24f, 0.36f}), 0.22f);
    // The visor is a region of the shell, by the angles seen from the middle.
    const float around = std::atan2(side, p.z), up = std::atan2(p.y, std::sqrt(p.x * p.x + p.z * p.z));
    const float top = square_ ? 0.40f - 0.10f * around : 0.50f - 0.34f * around * around;
    const float bottom =
        square_ ? -0.12f - 0.30f * std::max(0.f, 0.55f - around) : -0.24f + 0.10f * around * around;
    const float end = square_ ? 1.12f - 0.5f * std::fabs(up - 0.1f) : 1.22f;
    const float frame = std::max({up - top, bottom - up, around - end});
    Hit hit{shell, Part::shell};
    if (frame < 0) {
      hit = {shell + 0.030f * smooth(0, -0.04f, frame), Part::glass};
    } else {
      hit.distance -= 0.022f * smooth(0.085f, 0.05f, frame);
      if (frame < 0.07f) hit.part = Part::dark;
    }
    if (hit.part == Part::shell) {
      const bool stripe = square_ ? (side < 0.13f && up > 0.5f) ||
                                        (around > 1.15f && around < 1.75f && up > 0.12f && up < 0.42f)
                                  : (std::fabs(side - 0.20f) < 0.055f && up > 0.5f) ||
                                        (around > 1.28f && up < 0.32f && up > 0.05f);
      if (stripe) hit = {hit.distance - 0.008f, Part::trim};
      if (std::min(std::fabs(around - 1.9f), std::fabs(up - 0.62f)) < 0.012f)
        hit.distance += 0.012f;  // seams
    }
    const auto take = [&](float distance, Part part) {
      if (distance < hit.distance) hit = {distance, part};
    };
    if (square_) {
      take(roundBox(p - Vec3{0, 0.50f, -0.10f}, {0.03f, 0.16f, 0.34f}, 0.02f), Part::trim);
      take(roundBox(Vec3{side - 0.085f, p.y + 0.33f, p.z - 0.58f}, {0.045f, 0.07f, 0.05f}, 0.015f),
           Part::dark);
    } else {
      for (int i = 0; i < 3; ++i)
        take(roundBox(p - Vec3{0, -0.30f - 0.065f * float(i), 0.585f - 0.035f * float(i)},
                      {0.10f - 0.02f * float(i), 0.010f, 0.03f}, 0.008f),
             Part::dark);
    }
    return hit;
  }

  bool square_;
  float slim_;
  uint32_t seed_;
  Vec3 colours_[5];
};

/// Looks along z at a pilot who has turned by an angle.
class PilotView {
 public:
  PilotView(const Pilot& pilot, float turn) : pilot_(pilot), cosine_(std::cos(turn)), sine_(std::sin(turn)) {
    light_.key = toWorld(kSun);
    light_.rim = toWorld(unit({0.85f, 0.15f, -0.25f}));
    light_.rimColour = pilot.colour(Part::lamp) * 1.6f + Vec3{0.2f, 0.3f, 0.5f};
  }

  bool look(float x, float y, Vec3& colour) const {
    Vec3 p{x, y, 1.6f};
    Pilot::Hit hit{1, Part::shell};
    for (int i = 0; i < 90 && p.z > -1.4f; ++i) {
      hit = pilot_.at(turned(p, 1));
      if (hit.distance < 0.0012f) break;
      p.z -= std::max(0.0012f, hit.distance);
    }
    if (hit.distance >= 0.0012f) return false;
    colour = colourAt(turned(p, 1), hit.part);
    return true;
  }

 private:
  static inline const Vec3 kSun = unit({-0.62f, 0.55f, 0.56f});

  Vec3 turned(Vec3 p, float way) const {
    return {p.x * cosine_ - p.z * sine_ * way, p.y, p.x * sine_ * way + p.z * cosine_};
  }
  /// From upright people to the slanted view of the world, whose light they share.
  static Vec3 toWorld(Vec3 n) {
    return unit(Vec3{1, 0, 0} * n.x - Vec3{0, 0.8f, -0.6f} * n.y + Vec3{0, 0.6f, 0.8f} * n.z);
  }

  Vec3 colourAt(Vec3 p, Part part) const {
    const auto distance = [&](Vec3 at) { return pilot_.at(at).distance; };
    constexpr float kNear = 0.004f;
    const Vec3 normal = unit({distance(p + Vec3{kNear, 0, 0}) - distance(p - Vec3{kNear, 0, 0}),
                              distance(p + Vec3{0, kNear, 0}) - distance(p - Vec3{0, kNear, 0}),
                              distance(p + Vec3{0, 0, kNear}) - distance(p - Vec3{0, 0, kNear})});
    float open = 1;
    for (int i = 1; i <= 4; ++i) {
      const float out = 0.06f * float(i);
      open -= (out - distance(p + normal * out) / 0.8f) * 1.5f / (float(i) * 1.4f);
    }
    const Vec3 towards = turned(kSun, 1);
    float lit = 1;
    for (float t = 0.03f; t < 1.8f && lit > 0.01f;) {
      const float near = distance(p + towards * t);
      lit = std::min(lit, 9 * near / t);
      t += std::max(0.02f, near);
    }
    const Vec3 base = pilot_.colour(part) * (1 + cloudy(p * 5.f, 4, pilot_.seed()) * 0.22f);
    const float rough = part == Part::glass ? 0.06f : part == Part::dark ? 0.55f : 0.34f;
    const Vec3 seen = toWorld(turned(normal, -1));
    Vec3 c = shaded(base, rough, part == Part::glass ? 0.2f : 0.08f, seen, {unitRange(open), unitRange(lit)},
                    light_);
    if (part == Part::lamp) c += base * 3.f;
    if (part == Part::glass) c = visor(p - Vec3{0, 0.18f, 0}, c);
    return exposed(c * 0.78f);
  }

  /// One streak of light across the glass, and the glow of instruments inside.
  Vec3 visor(Vec3 p, Vec3 c) const {
    const Vec3 lamp = pilot_.colour(Part::lamp);
    const float up = std::atan2(p.y, p.z), across = p.x * 0.8f + p.y * 0.6f;
    const float streak = smooth(-0.26f, -0.25f, across) * smooth(-0.13f, -0.14f, across) +
                         smooth(-0.10f, -0.09f, across) * smooth(-0.065f, -0.075f, across);
    c = c * 0.55f + Vec3{0.55f, 0.68f, 0.85f} * (0.30f * streak);
    c += lamp * (0.28f * std::exp(-squared((up + 0.14f) / 0.12f)));
    const float row = std::floor(up * 13 + 20), line = std::fabs(std::fmod(up * 26 + 40, 2.f) - 1);
    const bool text =
        line < 0.08f && std::fabs(p.x) < 0.34f && p.x > -0.30f + 0.2f * std::sin(row * 2.1f) && up < 0.22f;
    return text ? c + lamp * 0.35f : c;
  }

  const Pilot& pilot_;
  Light light_;
  float cosine_, sine_;
};

}  // namespace

void drawPilotLine(const RecipeLine& line, Sheet& sheet) {
  constexpr int kRays = 3;
  const int width = line.whole("size", 518), height = line.whole("height", 570);
  const Pilot pilot(line);
  const PilotView view(pilot, line.number("turn", 24) * kPi / 180);
  const float unit = float(height) * 0.40f;
  Picture picture(width, height);
  inParallel(height, [&](int y) {
    for (int x = 0; x < width; ++x) {
      Vec3 sum;
      int hits = 0;
      for (int ray = 0; ray < kRays * kRays; ++ray) {
        const float u = float(x) + (float(ray % kRays) + 0.5f) / kRays - float(width) / 2;
        const float v = float(y) + (float(ray / kRays) + 0.5f) / kRays - float(height) * 0.40f;
        Vec3 colour;
        if (!view.look(u / unit, -v / unit, colour)) continue;
        sum += colour;
        ++hits;
      }
      if (hits) picture.at(x, y) = toPixel(sum * (1 / float(hits)), float(hits) / (kRays * kRays));
    }
  });
  sheet.add(line, std::move(picture));
}

}  // namespace quennary
