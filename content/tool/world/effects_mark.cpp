/*
 * Draws the signs that lie over the world: rings and arrows round a target, pointers, mission
 * diamonds, sparkles and plates for text. Most are built from distances that are negative inside:
 * min joins two shapes, max keeps what they share, and max with a negated distance cuts a hole.
 * shape() turns the result into a pixel. Colours are already multiplied by their cover, so one
 * layer goes over another as above + below * (1 - above.a).
 */
#include "content/tool/noise.h"
#include "content/tool/world/effects.h"

namespace quennary {
namespace {

/// A shape by its distance, negative inside: filled softly, with a glow round it.
Pixel shape(float distance, Vec3 colour, float pixel, float halo = 0.35f) {
  const float cover = smooth(pixel, -pixel, distance);
  // The glow is held back where the shape covers, so the filling keeps its plain colour; halo 0
  // leaves only the shape.
  const float glow = halo * std::exp(-std::max(0.f, distance) * 12) * (1 - cover);
  return Pixel{colour.x, colour.y, colour.z, 1} * cover + glowing(colour, glow);
}

// Distance to the edge of a box round the origin; the first term counts outside, the second
// inside. With half {0.30, 0.16}, the place {0.40, 0} gives 0.10 and the middle gives -0.16.
float boxAt(Vec2 p, Vec2 half) {
  const Vec2 off{std::fabs(p.x) - half.x, std::fabs(p.y) - half.y};
  return length(Vec2{std::max(off.x, 0.f), std::max(off.y, 0.f)}) + std::min(0.f, std::max(off.x, off.y));
}
/// An upright arrow head with its tip at -height and a notch below.
float headAt(Vec2 p, float width, float height, float notch) {
  p.x = std::fabs(p.x);
  const Vec2 side = Vec2{width, height} * (1 / length(Vec2{width, height}));
  // Distance from the slanted side, which runs from the tip at {0, -height} to {width, height};
  // the left half is mirrored onto it.
  const float slope = dot(p - Vec2{0, -height}, {2 * side.y, -side.x}) / length(Vec2{2 * side.y, side.x});
  // The lower edge lies at height on the outside and rises by notch in the middle. This is a
  // vertical difference, larger than the true distance from a slanted edge, hence the 0.9 below.
  const float base = p.y - height + notch * (1 - p.x / width);
  return std::max(slope, base * 0.9f);
}

/// Rings round a target, in white: amount is the number of gaps, seed chooses the weight of the line.
Pixel ring(Vec2 p, float, const EffectLook& look) {
  const float out = length(p), angle = std::atan2(p.y, p.x) / (2 * kPi) + 0.5f;
  // The circle is split into equal sectors, and part runs from 0 to 1 in each: with 4 gaps, an
  // angle of 0.3 turns gives 1.2, so part is 0.2. At least one sector remains when amount is 0.
  const float gaps = std::max(1.f, look.amount), part = angle * gaps - std::floor(angle * gaps);
  float light = 0;
  switch (look.seed % 5) {
    case 0:  // a thin whole line
      light = bell(out - 0.90f, 0.008f) + 0.25f * bell(out - 0.90f, 0.03f);
      break;
    case 1:  // long strokes
      light = (bell(out - 0.84f, 0.014f) + 0.25f * bell(out - 0.84f, 0.05f)) * smooth(0.02f, 0.04f, part) *
              smooth(0.62f, 0.60f, part);
      break;
    case 2:  // short heavy blocks
      light = smooth(0.030f, 0.022f, std::fabs(out - 0.94f)) * smooth(0.02f, 0.03f, part) *
              smooth(0.20f, 0.19f, part);
      break;
    case 3:  // ticks
      light = smooth(0.022f, 0.014f, std::fabs(out - 0.77f)) * smooth(0.42f, 0.46f, part) *
              smooth(0.58f, 0.54f, part);
      break;
    default:  // a faint broad band
      light = 0.35f * smooth(0.05f, 0.03f, std::fabs(out - 0.88f)) * smooth(0.02f, 0.05f, part) *
              smooth(0.8f, 0.77f, part);
  }
  return Pixel{1, 1, 1, 1} * (unitRange(light) * 0.9f);
}

/// Four arrow heads that point at the target.
Pixel arrows(Vec2 p, float, const EffectLook&) {
  // Folds all four quarters onto the upper one, so a single head is enough.
  const Vec2 turned4 =
      std::fabs(p.x) > std::fabs(p.y) ? Vec2{p.y, -std::fabs(p.x)} : Vec2{p.x, -std::fabs(p.y)};
  // Moves the origin to 0.88 above the middle and flips y, which makes the tip point inwards: it
  // lands at 0.82 from the middle, the base at 0.94.
  const Vec2 off{turned4.x, -(turned4.y + 0.88f)};
  return shape(headAt(off, 0.075f, 0.06f, 0.03f), {1, 1, 1}, 0.006f, 0);
}

/// An arrow that leads the way; its light runs to the tip.
Pixel pointer(Vec2 p, float phase, const EffectLook& look) {
  Pixel sum;
  for (int i = 0; i < 2; ++i) {
    // The lower head (i = 1) is brightest at phase 0 and the upper one at 0.25, so the light
    // travels upwards.
    const float lit = 0.55f + 0.45f * std::cos((phase - 0.25f * float(1 - i)) * 2 * kPi);
    const Pixel head = shape(headAt(p - Vec2{0, -0.38f + 0.46f * float(i)}, 0.52f, 0.36f, 0.26f),
                             mix(look.second, look.colour, lit), 0.05f, 0.45f * lit);
    sum = head + sum * (1 - head.a);
  }
  return sum;
}

/// The same with the sign of a ship class under it: amount 1 shield, 2 wrench, 3 cross hair, 0 none.
Pixel companion(Vec2 p, float phase, const EffectLook& look) {
  const float lit = 0.6f + 0.4f * std::cos(phase * 2 * kPi);
  const Vec3 colour = mix(look.second, look.colour, lit);
  const Pixel head = shape(headAt(p - Vec2{0, -0.62f}, 0.40f, 0.26f, 0.16f), colour, 0.04f, 0.45f * lit);
  const Vec2 q = p - Vec2{0, 0.28f};
  // A distance of 1 is far outside, so an amount without a sign of its own shows practically
  // nothing.
  float sign = 1;
  if (look.amount == 1) {
    // Half the width of the shield: 0.34 in the upper part, then narrowing to a point at q.y =
    // 0.42.
    const float side = 0.34f * std::sqrt(unitRange((0.42f - q.y) / 0.55f));
    sign = std::max(std::fabs(q.x) - side, -q.y - 0.34f);
    // Hollows the shield out, leaving a border 0.11 wide inside its outline.
    sign = std::max(sign, -(sign + 0.11f));
  } else if (look.amount == 2) {
    const Vec2 r = turned(q, 0.7071f, 0.7071f);
    // The handle, joined to a round head from which a slot is cut for the jaw.
    sign =
        std::min(boxAt(r - Vec2{0, 0.12f}, {0.065f, 0.26f}),
                 std::max(length(r - Vec2{0, -0.22f}) - 0.19f, -boxAt(r - Vec2{0, -0.36f}, {0.065f, 0.17f})));
  } else if (look.amount == 3) {
    // A circle line joined to a cross whose middle is left open; the next line trims the arms at
    // 0.40.
    sign = std::min(std::fabs(length(q) - 0.24f) - 0.045f,
                    std::max(std::min(std::fabs(q.x), std::fabs(q.y)) - 0.035f, 0.14f - length(q)));
    sign = std::max(sign, length(q) - 0.40f);
  }
  const Pixel below = look.amount > 0 ? shape(sign, colour, 0.04f, 0.25f) : Pixel{};
  return head + below * (1 - head.a);
}

/// Signs over mission ships: a slowly breathing diamond. amount: 1 kill, 2 mining, 3 pick up, 4 transport.
Pixel mission(Vec2 p, float phase, const EffectLook& look) {
  // Adding both coordinates gives a diamond; the factor 0.7071 makes out a true distance across
  // its sides. The edge at 0.60 therefore puts the corners at about 0.85.
  const float breath = 0.5f + 0.5f * std::cos(phase * 2 * kPi),
              out = (std::fabs(p.x) + std::fabs(p.y)) * 0.7071f;
  const float edge = out - 0.60f, frame = std::fabs(edge) - 0.035f;
  const Pixel ground{0.03f * 0.8f, 0.06f * 0.8f, 0.10f * 0.8f, 0.8f};
  Pixel sum = ground * smooth(0.02f, -0.02f, edge);
  const Vec2 q = p;
  float sign = 1;
  if (look.amount == 1) {  // cross hair
    sign = std::min(std::fabs(length(q) - 0.27f) - 0.045f,
                    std::max(std::min(std::fabs(q.x), std::fabs(q.y)) - 0.035f, 0.16f - length(q)));
    sign = std::max(sign, length(q) - 0.42f);
  } else if (look.amount == 2) {  // pick axe
    const Vec2 r = turned(q, 0.7071f, -0.7071f);
    // The head is an arc of a circle of radius 0.50 whose middle lies down the handle, cut off at
    // 0.34 to each side.
    const float head = std::max(std::fabs(length(r - Vec2{0, 0.30f}) - 0.50f) - 0.055f, r.y + 0.02f);
    sign = std::min(boxAt(r - Vec2{0, 0.06f}, {0.045f, 0.33f}), std::max(head, std::fabs(r.x) - 0.34f));
  } else if (look.amount == 3) {  // a box with an arrow up
    // The inner box sits higher than the outer one, so the cut leaves a tray that is open at the
    // top.
    const float box =
        std::max(boxAt(q - Vec2{0, 0.17f}, {0.30f, 0.16f}), -boxAt(q - Vec2{0, 0.08f}, {0.20f, 0.16f}));
    sign = std::min(box, std::min(headAt(q - Vec2{0, -0.24f}, 0.19f, 0.11f, 0),
                                  boxAt(q - Vec2{0, -0.02f}, {0.05f, 0.14f})));
  } else {  // two chevrons to the right
    // Swaps the axes so that heads made to point up point to the right.
    const Vec2 r{q.y, -q.x};
    sign = std::min(headAt(r - Vec2{0, 0.13f}, 0.30f, 0.15f, 0.20f),
                    headAt(r - Vec2{0, -0.17f}, 0.30f, 0.15f, 0.20f));
  }
  const Vec3 colour = mix(look.colour * 0.75f, look.colour + Vec3{0.25f, 0.25f, 0.25f}, breath);
  const Pixel above =
      shape(std::min(frame, sign),
            {std::min(1.f, colour.x), std::min(1.f, colour.y), std::min(1.f, colour.z)}, 0.02f, 0);
  sum = above + sum * (1 - above.a);
  return sum + glowing(look.colour, (0.25f + 0.45f * breath) * std::exp(-std::max(0.f, edge) * 9) *
                                        (1 - sum.a) * smooth(0.40f, 0.1f, edge));
}

/// A dark plate for a line of text, two corners cut, with a bright edge on top.
Pixel panel(Vec2 p, float, const EffectLook& look) {
  const float pixel = 1.f / 100, corner = 0.14f, half = look.ratio - 0.06f;
  // Only the upper left and lower right corners have coordinates of equal sign; elsewhere -1 lets
  // the plain box decide.
  const float cut =
      (p.x < 0) == (p.y < 0) ? (std::fabs(p.x) + std::fabs(p.y) - 0.94f - half + corner) * 0.7071f : -1;
  const float edge = std::max(boxAt(p, {0.94f, half}), cut), fade = 0.5f - 0.5f * p.y / look.ratio;
  const float cover = smooth(pixel, -pixel, edge) * 0.88f, line = bell(edge + 0.012f, 0.010f);
  const Vec3 ground = mix(look.second, look.second * 1.7f + look.colour * 0.10f, fade);
  // Besides the outline, which brightens towards the top, a short strip lights the upper edge at
  // the left.
  const float strong =
      line * (0.45f + 0.55f * fade) + bell(p.y + half - 0.02f, 0.02f) * smooth(-0.3f, -0.5f, p.x) * cover;
  return Pixel{ground.x, ground.y, ground.z, 1} * cover +
         glowing(look.colour, strong + 0.12f * std::exp(-std::fabs(edge) * 30));
}

/// Sparkles over a reward.
Pixel sparkle(Vec2 p, float phase, const EffectLook& look) {
  // Seeded alike for each pixel, so all pixels agree on where the sparkles are. Changing the order
  // or number of draws moves them all.
  SeededRandom chance(look.seed);
  float light = 0;
  for (int i = 0; i < 16; ++i) {
    const Vec2 home{chance.next(-0.92f, 0.92f), chance.next(-0.8f, 0.8f) * look.ratio};
    const float start = chance.next(), size = chance.next(0.4f, 1.f);
    // Time since this sparkle began, wrapped round the clip: phase 0.1 with start 0.9 gives 0.2.
    // It shines during the first 1 / 2.2 of its round and is dark for the rest, so the loop has no
    // seam.
    const float t = phase - start + (phase < start ? 1.f : 0.f),
                on = squared(std::sin(kPi * std::min(1.f, t * 2.2f)));
    const Vec2 off{std::fabs(p.x - home.x) / size, std::fabs(p.y - home.y) / size};
    light += on * (bell(off.y, 0.007f) * std::exp(-off.x * 26) + bell(off.x, 0.007f) * std::exp(-off.y * 26) +
                   std::exp(-dot(off, off) * 2200));
  }
  return burning(look.colour, light * 1.2f);
}

}  // namespace

EffectList markEffects() {
  return {{"ring", ring},       {"arrows", arrows},   {"pointer", pointer}, {"companion", companion},
          {"mission", mission}, {"sparkle", sparkle}, {"panel", panel}};
}

}  // namespace quennary
