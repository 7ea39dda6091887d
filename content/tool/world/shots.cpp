/*
 * Computes each pixel of an energy shot from its place and the phase of the loop, with no state
 * carried between frames. drawShotLine makes one Shot for each level and hands back a function
 * that paints a phase. Shot::at fades the border and shape picks the form; the forms reduce to
 * amounts of core, mantle and halo, which light turns into a colour. The richer forms are sums of
 * bolts or of several such lights.
 */
#include "content/tool/noise.h"
#include "content/tool/world/drawings.h"
#include "content/tool/world/levels.h"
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
        length_(length),
        level_(level) {
    second_ = shownColour(line.rgb("second", line.rgb("colour", 0xFF8A3A)));
    seed_ = uint32_t(line.whole("seed", 1)) * 31;
    // Level 1 gives 0.97 and level 3 gives 1.21; light scales all three of its parts by this.
    strength_ = 0.85f + 0.12f * float(level);
  }

  /// Fades towards the border, so that no halo ends in a line.
  Pixel at(Vec2 p, float phase) const {
    // The edges of smooth are given in reverse, so the factor is 1 up to 0.7 of the half width and
    // 0 at the border.
    return shape(p, phase) * (smooth(1, 0.7f, std::fabs(p.x)) * smooth(1, 0.86f, std::fabs(p.y) / length_));
  }

 private:
  Pixel shape(Vec2 p, float phase) const {
    if (form_ == "bolt") return bolt(p, 0.26f, phase);
    // Folding x at the middle draws two mirrored bolts for the price of one.
    if (form_ == "twin") return bolt({std::fabs(p.x) - 0.36f, p.y}, 0.18f, phase);
    if (form_ == "triple")
      return bolt(p, 0.13f, phase) + bolt({std::fabs(p.x) - 0.50f, p.y - 0.7f}, 0.11f, phase + 0.3f);
    if (form_ == "orb") return orb(p, phase);
    if (form_ == "wave") return wave(p, phase);
    if (form_ == "arc") return arc(p, phase);
    // Any other word ends here too, an unknown one included.
    return shards(p, phase);
  }

  float flicker(float phase, float offset = 0) const {
    const Vec2 round = direction((phase + offset) * 2 * kPi);  // noise on a circle joins its ends
    return noise({round.x * 0.8f, round.y * 0.8f, float(seed_) * 0.7f});
  }

  /// A dart of light: a full head, a white heart, a tail that thins out. Stronger levels wind a thread round
  /// it and push a bow wave.
  Pixel bolt(Vec2 p, float width, float phase) const {
    // t is 0 at the head and 1 at the end of the tail: with a length of 3 the head lies at -2.52
    // and the tail ends at 2.58.
    const float head = -length_ * 0.84f, t = (p.y - head) / (length_ * 1.7f);
    if (t > 1) return {};
    const float pulse = 1 + 0.10f * flicker(phase) + 0.12f * noise({p.y * 2.4f - phase * 4, 0, float(seed_)});
    // Opens quickly behind the head, from 0.17 of the width at t = 0 to all of it near t = 0.14,
    // while the last factor narrows it to 0.38 at the end.
    const float slim =
        width * pulse * std::sqrt(unitRange(t * 7 + 0.03f)) * (1 - 0.62f * std::sqrt(unitRange(t)));
    const float tail = squared(1 - unitRange(t)) * smooth(-0.05f, 0.02f, t);
    // Ahead of the head slim is 0, and the added 0.01 keeps the bell from having no width.
    const float core = bell(p.x, slim * 0.75f + 0.01f) * tail * (1 - 0.5f * unitRange(t * 2));
    float mantle = bell(p.x, slim * 1.9f + 0.01f) * tail;
    const Vec2 tip{p.x, (p.y - head - width) * 0.7f};
    const float halo = (std::exp(-length(tip) * 3.2f) * 2.2f + bell(p.x, slim * 4.5f + 0.01f) * tail) * width;
    if (level_ > 1) {
      // Four waves along the bolt, which run towards the tail as the phase grows and close after a
      // whole loop.
      const float swing = width * 1.5f * std::sin((t * 4 - phase) * 2 * kPi) * (1 - 0.6f * unitRange(t));
      mantle += bell(p.x - swing, width * 0.3f) * tail * smooth(0, 0.15f, t) * 0.6f;
    }
    if (level_ > 2) {
      // Measures from a parabola that touches the head and lies 0.55 widths further back at one
      // width to the side.
      const float back = p.y - head - squared(p.x / width) * width * 0.55f;
      mantle += bell(back, width * 0.5f) * smooth(width * 2.6f, width, std::fabs(p.x)) * 0.7f;
    }
    return light(core, mantle, halo);
  }

  Pixel light(float core, float mantle, float halo) const {
    const Vec3 c = colour_ * (mantle * 0.85f * strength_) + second_ * (halo * 0.75f * strength_);
    const float white = core * strength_;
    // The core adds the same to each channel and so pulls any colour towards white. Alpha is 0:
    // the pixel holds light and no cover.
    return {std::min(1.f, c.x + white), std::min(1.f, c.y + white), std::min(1.f, c.z + white), 0};
  }

  /// A ball of plasma with a short veil behind it.
  Pixel orb(Vec2 p, float phase) const {
    const float radius = 0.46f + 0.02f * flicker(phase);
    // Measured from the ball's centre, 0.72 below the top of the picture.
    const Vec2 off{p.x, p.y + length_ - 0.72f};
    const float out = length(off) / radius;
    // The noise is looked up in turned coordinates, one full turn per loop, so its ends join.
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
      // At phase 1 each crescent stands where the next one stood at phase 0, which closes the
      // loop. Halfway, the first has step 0.167 and a radius of 0.743.
      const float step = (float(i) + phase) / 3, reach = 0.80f - 0.34f * step;
      const Vec2 off{p.x, p.y + length_ - 0.95f - step * length_ * 1.1f};
      // Only the upper part of the ring is kept as the front; the 0.05 avoids a division by zero
      // at its centre.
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
    // `room` is 0 at both ends, so the two strands start and finish on the bolt.
    const float along = (p.y + length_ * 0.8f) / (length_ * 1.5f), room = std::sin(kPi * unitRange(along));
    for (int i = 0; i < 2; ++i) {
      // The strands are half a wave apart. Their jitter changes in eight jumps per loop, not
      // smoothly, and so crackles.
      const float swing = std::sin(p.y * 3.1f + (phase + float(i) * 0.5f) * 2 * kPi) * 0.42f +
                          0.22f * noise({p.y * 5, float(i) * 7 + std::floor(phase * 8) * 3.1f, float(seed_)});
      const float near = std::fabs(p.x - swing * room);
      sum = sum + light(bell(near, 0.035f) * room * 0.8f, bell(near, 0.11f) * room * 0.7f, 0);
    }
    // Each part was clamped by light, but their sum can pass 1 again.
    return {std::min(1.f, sum.r), std::min(1.f, sum.g), std::min(1.f, sum.b), 0};
  }

  /// A swarm of small darts.
  Pixel shards(Vec2 p, float phase) const {
    Pixel sum;
    // Starts anew with the same seed for every pixel and phase, so that all of them agree on where
    // the seven darts are.
    SeededRandom chance(seed_ + 3);
    for (int i = 0; i < 7; ++i) {
      const Vec2 home{chance.next(-0.62f, 0.62f), chance.next(-length_ * 0.8f, length_ * 0.35f)};
      const Vec2 off =
          p - home - Vec2{0.05f * flicker(phase, float(i) * 0.14f), 0.1f * flicker(phase, float(i) * 0.3f)};
      // Zero at 0.17 ahead of the dart's home, full a quarter further on, and closing to nothing
      // about 0.86 behind it.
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
  int level_;
  uint32_t seed_;
};

}  // namespace

void drawShotLine(const RecipeLine& line, Sheet& sheet) {
  eachLevel(line, sheet, [&](int level, int width, int height) {
    const float half = float(width) / 2;
    // The shot is captured by value, because the returned function is called after this one has
    // ended.
    return [=, shot = Shot(line, level, float(height) / float(width))](float phase) {
      return painted(width, height, [&](Vec2 p) { return shot.at(p * (1 / half), phase); });
    };
  });
}

}  // namespace quennary
