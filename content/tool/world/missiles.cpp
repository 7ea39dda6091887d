#include "content/tool/noise.h"
#include "content/tool/world/drawings.h"
#include "content/tool/world/hull.h"
#include "content/tool/world/levels.h"
#include "content/tool/world/paint.h"

namespace quennary {
namespace {

constexpr float kUp = -0.5f * kPi;  // models point to the right

/// What burns behind a rocket; `place` is counted from the nozzle, downwards, in half widths of the flame.
Pixel jet(Vec2 place, float length, float phase, Vec3 fire) {
  const float flicker = 1 + 0.12f * std::sin(phase * 2 * kPi) + 0.08f * std::sin(phase * 4 * kPi + 1);
  const float behind = place.y / (length * flicker);
  if (behind < -0.08f || behind > 1) return {};
  const float burn = squared(1 - unitRange(behind)) * smooth(-0.08f, 0.02f, behind);
  const float slim = 0.95f - 0.60f * unitRange(behind);
  // Bright knots stand in a fast jet.
  const float knots = 0.85f + 0.30f * std::cos(behind * 19) * (1 - behind);
  const float core = bell(place.x, slim * 0.42f) * burn * knots;
  return glowing(fire, bell(place.x, slim) * burn * 1.1f) + Pixel{core, core, core * 0.92f, 0};
}

}  // namespace

void drawMissileLine(const RecipeLine& line, Sheet& sheet) {
  // The two stronger levels may have more parts. Pictures that are seen large need finer maps.
  const bool large = line.number("height", 72) * line.number("scale", 1) > 120;
  const auto build = [&](const std::string& more) {
    std::vector<RecipeLine> model = modelOf(sheet.plan, line);
    if (!more.empty())
      for (RecipeLine& part : readRecipe(sheet.plan, more)) model.push_back(std::move(part));
    if (large) {
      RecipeLine finer;
      finer.words = {"hull"};
      finer.settings["detail"] = "9";
      model.push_back(std::move(finer));
    }
    return buildHull(model);
  };
  const Hull plain = build({}), equipped = line.has("more") ? build(line.text("more")) : plain;
  eachLevel(line, sheet, [&](int level, int width, int height) {
    const Hull& hull = level > 1 ? equipped : plain;
    HullView view;
    view.heading = kUp;
    view.width = width;
    view.height = int(float(height) * 0.68f);
    view.scale = float(view.height) / (hull.length * 0.92f);
    view.glow = 0.6f;
    const Picture body = drawHull(hull, view);
    const Vec3 fire = shownColour(line.rgb("fire", line.rgb("hot", 0xFF9A4A)));
    const int jets = line.whole("jets", 1);
    const float apart = line.number("apart", 20) * hull.length / 100 * view.scale;
    const float nozzle = float(view.height) / 2 + 0.8f * 0.45f * hull.length * view.scale;
    const float thick = line.number("thick", 8) * hull.length / 100 * view.scale;
    const float length = (float(height) - nozzle) / thick * (0.82f + 0.06f * float(level));
    return [=, &line, units = hull.length](float phase) {
      Picture picture = painted(width, height, [&](Vec2 p) {
        Pixel light;
        for (int i = 0; i < jets; ++i) {
          const float side = (float(i) - float(jets - 1) / 2) * apart;
          const float ahead = jets == 3 && i == 1 ? line.number("ahead") * units / 125 * view.scale : 0;
          light = light + jet({(p.x - side) / thick, (p.y + float(height) / 2 - nozzle + ahead) / thick},
                              length, phase + 0.3f * float(i), fire);
        }
        const float edge = smooth(1, 0.7f, std::fabs(p.x) * 2 / float(width));
        return Pixel{std::min(1.f, light.r), std::min(1.f, light.g), std::min(1.f, light.b), 0} * edge;
      });
      picture.draw(body, 0, 0);
      return picture;
    };
  });
}

void drawBombLine(const RecipeLine& line, Sheet& sheet) {
  const int size = line.whole("size", 56), count = line.whole("frames", 8);
  const Hull hull = buildHull(modelOf(sheet.plan, line));
  HullView view;
  view.width = view.height = size;
  view.scale = float(size) * 0.70f / hull.length;
  view.rays = kMovingRays;
  const float turn = line.number("turn") * kPi / 180;  // round models may turn a whole part of their pattern
  const Vec3 lamp = shownColour(line.rgb("corona", line.rgb("hot", 0xFF4A2A)));
  sheet.frames(line, count, [&](int i) {
    const float phase = float(i) / float(count), pulse = 0.75f + 0.25f * std::sin(phase * 2 * kPi);
    HullView now = view;
    now.heading = kUp + turn * phase;
    now.glow = 0.7f + 0.5f * pulse;
    Picture picture = painted(size, size, [&](Vec2 place) {
      const Vec2 p = place * (2 / float(size));
      const float out = length(p), edge = smooth(0.99f, 0.7f, out);
      const float wisps =
          0.8f + 0.4f * noise({p.x * 4, p.y * 4 - phase * 4, float(hull.frame * hull.detail)});
      const float trail = bell(p.x, 0.34f) * smooth(0.1f, 0.5f, p.y);
      return glowing(lamp, (std::exp(-squared(out) * 3.2f) * 0.75f * pulse * wisps + trail * 0.45f) * edge);
    });
    picture.draw(drawHull(hull, now), 0, 0);
    return picture;
  });
}

}  // namespace quennary
