#include "content/tool/noise.h"
#include "content/tool/world/drawings.h"
#include "content/tool/world/paint.h"

namespace quennary {
namespace {

/// One energy shot flying up, at a phase of its loop. Places are counted in the half width of the picture, so
/// the head lies near -length and the tail ends at +length.
class Shot {
 public:
  Shot(const RecipeLine& line, int level, float length)
      : form_(line.text("form", "bolt")),
        colour_(shownColour(line.rgb("colour", 0xFF8A3A))),
        length_(length) {
    second_ = shownColour(line.rgb("second", line.rgb("colour", 0xFF8A3A)));
    seed_ = uint32_t(line.whole("seed", 1)) * 31;
    strength_ = 0.85f + 0.12f * float(level);
  }

  Pixel at(Vec2 p, float phase) const {
    if (form_ == "bolt") return bolt(p, 0.21f, phase);
    if (form_ == "twin") return bolt({std::fabs(p.x) - 0.36f, p.y}, 0.15f, phase);
    if (form_ == "triple")
      return bolt({p.x, p.y}, 0.11f, phase) + bolt({std::fabs(p.x) - 0.52f, p.y - 0.7f}, 0.09f, phase + 0.3f);
    if (form_ == "orb") return orb(p, phase);
    if (form_ == "wave") return wave(p, phase);
    if (form_ == "arc") return arc(p, phase);
    return shards(p, phase);
  }

 private:
  float flicker(float phase, float offset = 0) const {
    const Vec2 round = direction((phase + offset) * 2 * kPi);  // noise on a circle joins its ends
    return noise({round.x * 0.8f, round.y * 0.8f, float(seed_) * 0.7f});
  }

  /// A sharp head and a tail that thins out, white inside.
  Pixel bolt(Vec2 p, float width, float phase) const {
    const float head = -length_ * 0.86f, t = (p.y - head) / (length_ * 1.7f);
    if (t > 1) return {};
    const float pulse = 1 + 0.10f * flicker(phase) + 0.12f * noise({p.y * 2.4f - phase * 4, 0, float(seed_)});
    const float slim = width * pulse * std::sqrt(unitRange(t * 9 + 0.04f)) * (1 - 0.55f * t);
    const float tail = squared(1 - unitRange(t)) * smooth(-0.06f, 0.03f, t);
    const float core = bell(p.x, slim * 0.62f) * tail, mantle = bell(p.x, slim * 1.7f) * tail;
    const Vec2 tip{p.x, (p.y - head - width) * 0.8f};
    const float halo = std::exp(-length(tip) * 3.2f) * 0.5f + bell(p.x, slim * 4) * tail * 0.25f;
    return light(core, mantle, halo);
  }

  Pixel light(float core, float mantle, float halo) const {
    const Vec3 c = colour_ * (mantle * 0.85f * strength_) + second_ * (halo * 0.75f * strength_);
    const float white = core * strength_;
    return {std::min(1.f, c.x + white), std::min(1.f, c.y + white), std::min(1.f, c.z + white), 0};
  }

  /// A ball of plasma with a short veil behind it.
  Pixel orb(Vec2 p, float phase) const {
    const float radius = 0.46f + 0.02f * flicker(phase);
    const Vec2 off{p.x, p.y + length_ - 0.72f};
    const float out = length(off) / radius;
    const Vec2 spin = turned(off * 3.f, std::cos(phase * 2 * kPi), std::sin(phase * 2 * kPi));
    const float cells = ridged({spin.x, spin.y, float(seed_)}, 3, seed_);
    const float ball = smooth(1.04f, 0.86f, out), rim = bell(out - 0.92f, 0.12f);
    const float tail = bell(p.x, 0.30f * (1 - 0.5f * unitRange(off.y / length_))) * smooth(0, 0.4f, off.y) *
                       squared(unitRange(1 - off.y / (length_ * 1.35f)));
    const float heart = ball * smooth(0.9f, 0, out);
    return light(heart * 0.9f + ball * smooth(0.55f, 0.95f, cells) * 0.5f,
                 ball * 0.55f + rim * 0.8f + tail * 0.7f,
                 std::exp(-std::max(0.f, out - 0.8f) * 2.6f) * 0.7f * smooth(0.98f, 0.7f, std::fabs(p.x)));
  }

  /// Three crescents, one behind the other.
  Pixel wave(Vec2 p, float phase) const {
    float core = 0, mantle = 0;
    for (int i = 0; i < 3; ++i) {
      const float step = (float(i) + phase) / 3, reach = 0.80f - 0.34f * step;
      const Vec2 off{p.x, p.y + length_ - 0.95f - step * length_ * 1.1f};
      const float ring = length(off) - reach,
                  front = smooth(-0.1f, 0.6f, -off.y / std::max(0.05f, length(off)));
      const float fade = smooth(0, 0.1f, step) * (1 - step) + (step < 0.34f ? 0.3f : 0);
      core += bell(ring, 0.045f) * front * fade;
      mantle += bell(ring + 0.04f, 0.12f) * front * fade;
    }
    return light(core, mantle, mantle * 0.4f);
  }

  /// A bolt with lightning wound round it.
  Pixel arc(Vec2 p, float phase) const {
    Pixel sum = bolt(p, 0.11f, phase);
    const float along = (p.y + length_ * 0.8f) / (length_ * 1.5f), room = std::sin(kPi * unitRange(along));
    for (int i = 0; i < 2; ++i) {
      const float swing = std::sin(p.y * 3.1f + (phase + float(i) * 0.5f) * 2 * kPi) * 0.42f +
                          0.22f * noise({p.y * 5, float(i) * 7 + std::floor(phase * 8) * 3.1f, float(seed_)});
      const float near = std::fabs(p.x - swing * room);
      sum = sum + light(bell(near, 0.035f) * room * 0.8f, bell(near, 0.11f) * room * 0.7f, 0);
    }
    return {std::min(1.f, sum.r), std::min(1.f, sum.g), std::min(1.f, sum.b), 0};
  }

  /// A swarm of small darts.
  Pixel shards(Vec2 p, float phase) const {
    Pixel sum;
    Chance chance(seed_ + 3);
    for (int i = 0; i < 7; ++i) {
      const Vec2 home{chance.next(-0.62f, 0.62f), chance.next(-length_ * 0.8f, length_ * 0.35f)};
      const Vec2 off =
          p - home - Vec2{0.05f * flicker(phase, float(i) * 0.14f), 0.1f * flicker(phase, float(i) * 0.3f)};
      const float slim = 0.10f * unitRange((off.y + 0.17f) * 4) * unitRange(1.2f - off.y * 1.4f);
      const float body = smooth(-0.16f, -0.10f, off.y) * squared(unitRange(1 - off.y / 0.9f));
      sum = sum + light(bell(off.x, slim * 0.55f + 0.01f) * body,
                        bell(off.x, slim * 1.7f + 0.01f) * body * 0.9f, 0);
    }
    return {std::min(1.f, sum.r), std::min(1.f, sum.g), std::min(1.f, sum.b), 0};
  }

  std::string form_;
  Vec3 colour_, second_;
  float length_, strength_;
  uint32_t seed_;
};

/// The shapes of a line that comes in several strengths, NAMEa, NAMEb ...: each larger than the one before.
template <class Draw>
void eachLevel(const RecipeLine& line, Sheet& sheet, Draw&& draw) {
  const std::string letters = line.text("levels", "-");
  for (const char letter : letters) {
    const int level = letter == '-' ? 0 : letter - 'a';
    const float grown = line.number("scale", 1) * (1 + 0.16f * float(level));
    RecipeLine one = line;
    if (letter != '-') one.words[1] += letter;
    const int width = int(line.number("width", 26) * grown) & ~1,
              height = int(line.number("height", 72) * grown) & ~1;
    const int count = line.whole("frames", 4);
    sheet.frames(one, count, [&](int i) { return draw(level, width, height, float(i) / float(count)); });
  }
}

/// A rocket flying up: a lit tube with a nose, fins and a burning tail.
Pixel missile(Vec2 p, float length, int level, float phase, const RecipeLine& line) {
  const Vec3 paint = shownColour(line.rgb("colour", 0xD6301A)), metal{0.62f, 0.65f, 0.68f};
  const Vec3 fire = shownColour(line.rgb("fire", 0xFF9A4A));
  const float thick = line.number("thick", 0.34f), top = -length * 0.92f, bottom = length * 0.18f;
  const float t = (p.y - top) / (bottom - top), across = std::fabs(p.x);
  float radius = t < 0 || t > 1 ? 0 : thick * std::sqrt(unitRange(t * 2.6f));
  if (t > 0.93f) radius *= 0.8f;
  const float fin = t > 0.60f && t < 1.08f ? thick + (t - 0.60f) * (0.62f + 0.16f * float(level)) : 0;
  const float canard = level > 1 && t > 0.26f && t < 0.42f ? thick + (t - 0.26f) * 0.9f : 0;

  const float flicker = 1 + 0.18f * std::sin(phase * 2 * kPi) + 0.10f * std::sin(phase * 4 * kPi + 1);
  const float behind = (p.y - bottom) / (length * 0.78f * flicker);
  Pixel light;
  if (behind > -0.06f && behind < 1) {
    const float slim = thick * 0.95f * (1 - 0.75f * unitRange(behind));
    const float burn = squared(1 - unitRange(behind));
    light = glowing(fire, bell(across, slim) * burn);
    const float core = bell(across, slim * 0.45f) * squared(burn);
    light = light + Pixel{core, core, core * 0.9f, 0};
  }
  if (across < radius) {
    const float side = p.x / radius,
                lit = 0.30f + 0.75f * unitRange(0.62f - 0.55f * side) * std::sqrt(1 - side * side * 0.8f);
    const bool band = t < 0.24f || (t > 0.50f && t < 0.60f) || (level > 0 && t > 0.72f && t < 0.77f);
    const Vec3 c = (band ? paint : t > 0.9f ? metal * 0.4f : metal) * lit;
    const float shine = 0.35f * bell(side + 0.42f, 0.16f);
    return {std::min(1.f, c.x + shine), std::min(1.f, c.y + shine), std::min(1.f, c.z + shine), 1};
  }
  if (across < std::max(fin, canard)) {
    const Vec3 c = paint * (p.x < 0 ? 0.85f : 0.45f);
    return {c.x, c.y, c.z, 1};
  }
  return light;
}

/// A bomb flying up: a turning ball with a band of lamps and a corona.
Pixel bomb(Vec2 p, float phase, const RecipeLine& line) {
  const Vec3 shell = shownColour(line.rgb("shell", 0x5A5E66)),
             lamp = shownColour(line.rgb("colour", 0xFF4A2A));
  const float radius = 0.60f, out = length(p) / radius;
  const float pulse = 0.75f + 0.25f * std::sin(phase * 2 * kPi);
  const float corona = std::exp(-std::max(0.f, out - 1) * 4.2f) * smooth(0.99f, 0.75f, length(p)) * pulse;
  const float trail = bell(p.x, 0.30f) * smooth(0.3f, 0.7f, p.y) * smooth(1.0f, 0.6f, p.y);
  if (out >= 1) return glowing(lamp, corona * 0.75f + trail * 0.5f);
  const Vec3 normal{p.x / radius, p.y / radius, std::sqrt(1 - out * out)};
  const float lit = 0.18f + 0.95f * unitRange(dot(normal, unit({-0.55f, -0.5f, 0.67f})));
  const float around = std::atan2(normal.x, normal.z) / (2 * kPi) + phase / 6, up = std::asin(normal.y);
  const float cell = around * 6 - std::floor(around * 6);
  const bool belt = std::fabs(up) < 0.24f,
             window = belt && cell > 0.2f && cell < 0.8f && std::fabs(up) < 0.16f;
  const bool cap = std::fabs(up) > 0.85f, seam = std::fabs(std::fabs(up) - 0.30f) < 0.05f || cell < 0.06f;
  Vec3 c = (belt ? shell * 0.45f : cap ? lamp * 0.7f : shell) * (seam ? lit * 0.5f : lit);
  const float shine = 0.6f * std::pow(unitRange(dot(normal, unit({-0.4f, -0.4f, 0.82f}))), 30.f);
  c = c + Vec3{shine, shine, shine};
  if (window) c = c + lamp * pulse + Vec3{0.35f, 0.35f, 0.35f} * pulse;
  const float edge = smooth(1.0f, 0.93f, out);
  return Pixel{std::min(1.f, c.x), std::min(1.f, c.y), std::min(1.f, c.z), 1} * edge +
         glowing(lamp, corona * 0.7f) * (1 - edge);
}

}  // namespace

void drawShotLine(const RecipeLine& line, Sheet& sheet) {
  eachLevel(line, sheet, [&](int level, int width, int height, float phase) {
    const float half = float(width) / 2;
    const Shot shot(line, level, float(height) / float(width));
    return painted(width, height, [&](Vec2 p) { return shot.at(p * (1 / half), phase); });
  });
}

void drawMissileLine(const RecipeLine& line, Sheet& sheet) {
  eachLevel(line, sheet, [&](int level, int width, int height, float phase) {
    const float half = float(width) / 2, length = float(height) / float(width);
    return painted(width, height,
                   [&](Vec2 p) { return missile(p * (1 / half), length, level, phase, line); });
  });
}

void drawBombLine(const RecipeLine& line, Sheet& sheet) {
  const int size = line.whole("size", 56), count = line.whole("frames", 8);
  sheet.frames(line, count, [&](int i) {
    return painted(size, size,
                   [&](Vec2 p) { return bomb(p * (2 / float(size)), float(i) / float(count), line); });
  });
}

}  // namespace quennary
