#include "content/tool/noise.h"
#include "content/tool/world/drawings.h"
#include "content/tool/world/hull.h"
#include "content/tool/world/paint.h"

namespace quennary {
namespace {

/// The field inside the ring, lying on the ground: gas that winds inwards to a bright eye, and stars of the
/// other side. Three arms, so a third of a turn closes the loop.
Pixel field(Vec2 p, float phase, Vec3 colour, Vec3 second, float open) {
  const float out = length(p);
  if (out > 1) return {};
  const float angle = std::atan2(p.y, p.x) + 2.6f * std::log(out + 0.10f) - phase * 2 * kPi / 3;
  const Vec2 round = direction(angle * 3);
  const float gas = cloudy({round.x * 0.9f, round.y * 0.9f, out * 4}, 5, 11, 0.55f);
  const float arms = unitRange(0.40f + 0.42f * round.x + 0.8f * gas), rim = smooth(0.55f, 0.97f, out);
  const Vec3 c = mix(second, colour, unitRange(arms * 1.1f + (0.5f - out) * 0.5f));
  const float light =
      (arms * (0.30f + 0.75f * (1 - out)) + std::exp(-out * 6.5f) * 1.3f + 0.45f * bell(out - 0.93f, 0.05f)) *
      open;
  const float cover = (0.90f - 0.25f * rim) * smooth(1.f, 0.96f, out);
  const Pixel glow = burning(c, light * smooth(1.f, 0.96f, out));
  return {glow.r + 0.02f * cover, glow.g + 0.03f * cover, glow.b + 0.07f * cover, cover};
}

}  // namespace

void drawGateLine(const RecipeLine& line, Sheet& sheet) {
  const Hull hull = buildHull(modelOf(sheet.plan, line));
  const Picture ring = drawHull(hull, {});
  const Vec3 colour = shownColour(line.rgb("colour", 0x9AE0FF)),
             second = shownColour(line.rgb("second", 0x2E5AC8));
  const float open = line.number("open", 1), radius = hull.length * 0.355f;
  // The field lies at height 2, above or below the middle of the model.
  const float lift = 0.6f * (2 - (hull.lowest + hull.highest) / 2) * hull.length / 100;
  const int count = line.whole("frames", 1);
  const auto draw = [&](int i) {
    Picture picture = painted(ring.width(), ring.height(), [&](Vec2 place) {
      const Vec2 p = Vec2{place.x, (place.y + lift) / 0.8f} * (1 / radius);
      return field(p, float(i) / float(count), colour, second, open);
    });
    picture.draw(ring, 0, 0);
    return picture;
  };
  if (count == 1) return sheet.add(line, draw(0));
  sheet.frames(line, count, draw);
}

}  // namespace quennary
