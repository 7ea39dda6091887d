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
  HullView view;
  view.scale = line.number("scale", 1);
  const Vec3 colour = shownColour(line.rgb("colour", 0x9AE0FF)),
             second = shownColour(line.rgb("second", 0x2E5AC8));
  const float open = line.number("open", 1);
  float radius = hull.length * 0.355f * view.scale;
  // The field lies at height 2, above or below the middle of the model.
  float lift = 0.6f * (2 - (hull.lowest + hull.highest) / 2) * hull.length / 100 * view.scale;
  const auto fieldAt = [&](Vec2 place, float phase) {
    return field(Vec2{place.x, (place.y + lift) / 0.8f} * (1 / radius), phase, colour, second, open);
  };
  const int count = line.whole("frames", 1);
  if (count == 1) {
    const Picture ring = drawHull(hull, view);
    Picture picture = painted(ring.width(), ring.height(), [&](Vec2 place) { return fieldAt(place, 0); });
    picture.draw(ring, 0, 0);
    return sheet.add(line, std::move(picture));
  }
  // The moving field is light alone and half as large: the game lays it over the still gate at twice its
  // size.
  radius /= 2;
  lift /= 2;
  const int width = int(radius * 2) + 2, height = int(radius * 1.6f + std::fabs(lift) * 2) + 2;
  sheet.frames(line, count, [&](int i) {
    return painted(width, height, [&](Vec2 place) {
      const float out = length(Vec2{place.x, (place.y + lift) / 0.8f}) / radius;
      Pixel light = fieldAt(place, float(i) / float(count)) * smooth(0.98f, 0.68f, out);
      light.a = 0;
      return light;
    });
  });
}

}  // namespace quennary
