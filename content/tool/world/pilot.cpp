#include <fmt/format.h>

#include "content/tool/colour.h"
#include "content/tool/noise.h"
#include "content/tool/texture_file.h"
#include "content/tool/thread_pool.h"
#include "content/tool/world/figure.h"
#include "content/tool/world/light.h"

namespace quennary {
namespace {

/// Looks along z at a figure that has turned by an angle, and gives its materials their wear.
class PilotView {
 public:
  explicit PilotView(const RecipeLine& line)
      : figure_(line),
        cosine_(std::cos(line.number("turn", 20) * kPi / 180)),
        sine_(std::sin(line.number("turn", 20) * kPi / 180)) {
    light_.key = toWorld(kSun);
    light_.rim = toWorld(unit({0.85f, 0.25f, -0.2f}));
    light_.rimColour = figure_.colour(Material::lamp) * 1.5f + Vec3{0.5f, 0.8f, 1.1f};
  }

  /// `top` is the height at the picture's upper edge, `span` how much of the figure it shows from there down.
  Picture draw(int width, int height, float top, float span) const {
    constexpr int kRays = 2;
    const float step = span / float(height);
    Picture picture(width, height);
    inParallel(height, [&](int y) {
      for (int x = 0; x < width; ++x) {
        // The rays of a pixel go most of the way together.
        const float across = float(x) + 0.5f - float(width) / 2, down = float(y) + 0.5f;
        const float near = approach(across * step, top - down * step, kFront, 2 * step);
        Vec3 sum;
        int hits = 0;
        for (int ray = 0; ray < kRays * kRays; ++ray) {
          const float u = float(x) + (float(ray % kRays) + 0.5f) / kRays - float(width) / 2;
          const float v = float(y) + (float(ray / kRays) + 0.5f) / kRays;
          Vec3 colour;
          if (!look(u * step, top - v * step, near, colour)) continue;
          sum += colour;
          ++hits;
        }
        if (hits) picture.at(x, y) = toPixel(sum * (1 / float(hits)), float(hits) / (kRays * kRays));
      }
    });
    return picture;
  }

  Vec3 lamp() const { return figure_.colour(Material::lamp); }

 private:
  using Material = Figure::Material;
  static inline const Vec3 kSun = unit({-0.60f, 0.60f, 0.52f});
  static constexpr float kFront = 0.8f;  ///< the figure lies between this z and the same behind it

  /// Follows a ray from `z` on until the figure is that close; below -kFront it has passed by.
  float approach(float x, float y, float z, float close) const {
    for (int i = 0; i < 90 && z > -kFront; ++i) {
      const float near = distance(turned({x, y, z}, 1));
      if (near < close) return z;
      z -= near;
    }
    return -kFront;
  }

  bool look(float x, float y, float from, Vec3& colour) const {
    const float z = approach(x, y, from, 0.0012f);
    if (z <= -kFront) return false;
    const Vec3 p = turned({x, y, z}, 1);
    colour = colourAt(p, figure_.at(p));
    return true;
  }

  Vec3 turned(Vec3 p, float way) const {
    return {p.x * cosine_ - p.z * sine_ * way, p.y, p.x * sine_ * way + p.z * cosine_};
  }
  /// From upright people to the slanted view of the world, whose light they share.
  static Vec3 toWorld(Vec3 n) {
    return unit(Vec3{1, 0, 0} * n.x - Vec3{0, 0.8f, -0.6f} * n.y + Vec3{0, 0.6f, 0.8f} * n.z);
  }
  float distance(Vec3 p) const { return figure_.at(p).distance; }

  Environment surroundings(Vec3 p, Vec3 normal) const {
    float open = 1, lit = 1;
    for (const float out : {0.02f, 0.05f, 0.11f})
      open -= 0.42f * unitRange(1 - distance(p + normal * out) / (0.72f * out));
    const Vec3 towards = turned(kSun, 1);
    for (float t = 0.03f; t < 1.0f && lit > 0.01f;) {
      const float near = distance(p + normal * 0.006f + towards * t);
      lit = std::min(lit, 12 * near / t);
      t += std::max(0.025f, near);
    }
    return {unitRange(open), unitRange(lit)};
  }

  Vec3 colourAt(Vec3 p, Figure::Hit hit) const {
    const Material material = hit.material;
    // Four samples give the normal, and by their sum how sharply the surface bends outwards.
    constexpr float kNear = 0.0035f;
    Vec3 slope;
    float bend = -4 * hit.distance;
    for (const Vec3 corner : {Vec3{1, 1, 1}, Vec3{1, -1, -1}, Vec3{-1, 1, -1}, Vec3{-1, -1, 1}}) {
      const float there = distance(p + corner * kNear);
      slope += corner * there;
      bend += there;
    }
    const Vec3 normal = unit(slope);
    const Environment around = surroundings(p, normal);
    const uint32_t seed = figure_.seed;
    const float stains = cloudy(p * 7.f, 4, seed), grain = noise(p * 150.f, seed);
    Vec3 base =
        figure_.colour(material) * ((1 + stains * 0.55f + grain * 0.10f) * mix(0.45f, 1.f, around.open));
    float rough = 0.8f, metal = 0;
    if (material == Material::cloth || material == Material::scarf) base = base * (0.75f + 0.3f * grain);
    if (material == Material::shell || material == Material::trim || material == Material::steel) {
      const float scratch =
          smooth(0.60f, 0.72f, noise({p.x * 16 + p.y * 9, p.y * 95 - p.x * 70, p.z * 16}, seed));
      const float chipped = smooth(0.12f, 0.42f, bend / kNear + cloudy(p * 34.f, 2, seed) * 0.4f);
      const float bare = std::max(chipped * (material == Material::trim ? 0.25f : 0.5f),
                                  scratch * smooth(-0.1f, 0.3f, stains) * 0.45f);
      base = base * (1 - bare) + Vec3{0.55f, 0.54f, 0.52f} * bare;
      rough = 0.38f + stains * 0.2f;
      metal = material == Material::trim ? 0.2f : 0.55f;
    }
    if (material == Material::dark) rough = 0.55f;
    if (material == Material::hair) base = base * (1 + 0.9f * noise({p.x * 170, p.y * 22, p.z * 60}, seed));
    if (material == Material::glass) return exposed(visor(figure_.inHead(p)));
    Vec3 c = shaded(base, rough, metal, toWorld(turned(normal, -1)), around, light_);
    if (material == Material::lamp) c += lamp() * 3.f;
    return exposed(c * mix(0.10f, 0.56f, smooth(-1.6f, -0.1f, p.y)));  // the light is on the head
  }

  /// Tinted glass that mirrors a horizon and the sun, with the glow of instruments inside.
  Vec3 visor(Vec3 p) const {
    const Vec3 normal = turned(unit({p.x, p.y * 1.5f, p.z}), -1);
    const float horizon = normal.y - normal.x * normal.x * 0.3f + normal.x * 0.12f;
    Vec3 c = figure_.colour(Material::glass) * 0.35f + lamp() * (0.30f * smooth(-0.1f, -0.7f, horizon));
    c += Vec3{0.06f, 0.09f, 0.15f} * (smooth(0.02f, 0.05f, horizon) * smooth(0.6f, 0.0f, horizon));
    const float across = normal.x + 0.42f - normal.y * 0.35f;
    c += Vec3{0.8f, 0.85f, 0.9f} * (std::exp(-squared(across / 0.035f)) * smooth(-0.4f, 0.4f, normal.y));
    c += lamp() * (0.10f * smooth(0.35f, 1.f, normal.x));
    if (figure_.role != Figure::Role::tinkerer) return c;
    // Through the globe one sees that somebody is in there.
    const float head = std::hypot(p.x / 0.150f, (p.y + 0.04f) / 0.205f);
    const float rim = std::exp(-squared((head - 1) / 0.07f)) * smooth(0.2f, 1.2f, -p.x / 0.15f + p.y * 3);
    return c * mix(0.30f, 1.f, smooth(0.92f, 1.05f, head)) + lamp() * (rim * 0.35f);
  }

  const Figure figure_;
  Light light_;
  float cosine_, sine_;
};

/// The head before a glow in the colour of its lamps, cut out round.
Picture drawRoundHead(const PilotView& view) {
  constexpr int kSide = 192;
  const Picture head = view.draw(kSide, kSide, 1.0f, 1.3f);
  Picture round(kSide, kSide);
  for (int y = 0; y < kSide; ++y)
    for (int x = 0; x < kSide; ++x) {
      const float out = std::hypot(float(x) + 0.5f - kSide / 2, float(y) + 0.5f - kSide / 2);
      const Pixel glow = toPixel(
          exposed(view.lamp() * (0.30f * smooth(kSide * 0.62f, 0, out)) + Vec3{0.01f, 0.015f, 0.03f}), 1);
      round.at(x, y) = (head.at(x, y) + glow * (1 - head.at(x, y).a)) * unitRange(kSide / 2 - out);
    }
  return round;
}

}  // namespace

void drawPilotLine(const RecipeLine& line, Sheet& sheet) {
  sheet.add(line, PilotView(line).draw(line.whole("size", 518), line.whole("height", 570), 1.0f, 2.5f));
}

namespace {

/// Everybody with the recipe that he stands in.
std::vector<std::pair<std::string, RecipeLine>> pilots(const Plan& plan) {
  std::vector<std::pair<std::string, RecipeLine>> all;
  for (const std::string& recipe : pilotFiles(plan))
    for (RecipeLine& line : readRecipe(plan, recipe))
      if (line.word(0) == "pilot") all.emplace_back(recipe, std::move(line));
  return all;
}

}  // namespace

std::vector<std::string> pilotFiles(const Plan& plan) {
  std::vector<std::string> files = plan.list("world/atlases", ".txt");
  std::erase_if(files, [](const std::string& file) { return file.find("/faction") == std::string::npos; });
  return files;
}

Picture drawPilotHead(const Plan& plan, std::string_view name, int side) {
  for (const auto& [recipe, line] : pilots(plan))
    if (line.word(1) == name) return PilotView(line).draw(side, side, 0.98f, 1.15f);
  throw std::runtime_error(fmt::format("there is no pilot \"{}\"", name));
}

/// Windows show the pilots of the factions' atlases too: "ui/people/NAME.png" from the chest up with two
/// pixels for each unit, and the round "NAME_head.png".
void planPortraits(Plan& plan) {
  for (const auto& [recipe, line] : pilots(plan)) {
    Job job;
    job.name = fmt::format("people/{}", line.word(1));
    job.recipes = recipeFiles(plan, recipe);
    job.edition = 3;
    job.make = [line, path = "ui/" + job.name](Results& results) {
      const PilotView view(line);
      results.file(path + ".png", writePng(toBitmap(view.draw(600, 600, 0.96f, 1.84f))));
      results.file(path + "_head.png", writePng(toBitmap(drawRoundHead(view))));
    };
    plan.add(std::move(job));
  }
}

}  // namespace quennary
