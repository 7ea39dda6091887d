#include <fmt/format.h>

#include <algorithm>

#include "content/tool/interface/ingredients.h"
#include "content/tool/texture_file.h"
#include "content/tool/world/art.h"
#include "content/tool/world/hull.h"
#include "content/tool/world/paint.h"
#include "rules/travel.h"

namespace quennary {
namespace {

constexpr int kHeadings = 48;  // in which a ship is drawn
constexpr int kOverhang = 24;  // pixels
constexpr int kEdition = 5;    // of all drawings; one that changes alone has its own "edition" in its recipe

std::string hullFile(std::string_view name) { return fmt::format("world/ships/{}.txt", name); }

void finishAtlas(Results& results, AtlasPacker& packer, const RecipeLine& row) {
  const std::string name(row.word(0));
  const Atlas atlas = packer.pack(name);
  if (row.has("assets"))  // the same art through the asset store, which reads a description of its own
    results.file(fmt::format("web/game/{}.xml", name),
                 atlasXml(atlas, fmt::format("/textures/{}.png", name)));
  addTexture(results, fmt::format("textures/{}.atf", name), atlas, Art::rendered, row.whole("scale", 1));
  std::vector<std::string> use;
  for (const char* word : {"preload", "sector", "demand"})
    if (row.has(word)) use.emplace_back(word);
  results.part("atlases", atlasEntry(atlas, use));
}

/// A disc of dark steel with a line of light, 300 pixels wide, on which hangars show ships.
void drawPedestal(Picture& picture) {
  const float across = 150, middle = float(picture.height()) - 67;
  const Picture disc = painted(picture.width(), picture.height(), [&](Vec2 place) {
    const Vec2 p{place.x / across, (place.y + float(picture.height()) / 2 - middle) / (across * 0.34f)};
    const float top = length(p), foot = length(Vec2{p.x, std::max(p.y - 0.28f, std::min(p.y, 0.f))});
    if (foot > 1) return Pixel{};
    const float edge = smooth(1, 0.985f, foot), light = 0.5f - 0.35f * p.x - 0.15f * p.y;
    if (top > 1) return Pixel{0.05f + 0.03f * light, 0.08f + 0.05f * light, 0.12f + 0.07f * light, 1} * edge;
    const float ring =
        bell(top - 0.80f, 0.012f) + 0.35f * bell(top - 0.80f, 0.06f) + 0.5f * bell(top - 0.99f, 0.02f);
    const float shade = 0.55f + 0.45f * smooth(0, 0.7f, top);  // of what stands there
    const Vec3 steel = Vec3{0.08f, 0.13f, 0.19f} * (shade * (0.8f + 0.7f * light));
    return Pixel{steel.x + 0.25f * ring, steel.y + 0.45f * ring, steel.z + 0.62f * ring, 1} * edge;
  });
  picture.draw(disc, 0, 0);
}

/// The pictures that shops and hangars show of a ship.
void drawPortraits(Results& results, const std::string& name, const Hull& hull) {
  const struct {
    const char* folder;
    int width, height, lift;
  } kinds[] = {
      {"default", 220, 155, 0}, {"xsmall", 93, 70, 0}, {"podest", 320, 250, 34}, {"dock", 520, 416, 0}};
  for (const auto& kind : kinds) {
    const HullView view = closeUp(hull, -0.5f, kind.width, kind.height - kind.lift);
    Picture picture(kind.width, kind.height);
    if (kind.lift > 0) drawPedestal(picture);
    picture.draw(drawHull(hull, view), 0, 0);
    std::vector<std::string> also;
    if (name.starts_with("A_Premium"))  // some windows write it small
      also.push_back(fmt::format("ui/station/{}/A_premium{}.png", kind.folder, name.substr(9)));
    results.file(fmt::format("ui/station/{}/{}.png", kind.folder, name), writePng(toBitmap(picture)),
                 std::move(also));
  }
}

/// Wings and flames reach a little beyond the frame at some headings.
Bitmap drawShip(const Hull& hull, int heading, int scale, int rays) {
  HullView view;
  view.width = (hull.frame + 2 * kOverhang) * scale;
  view.scale = float(scale);
  view.rays = rays;
  view.heading = 2 * kPi * float(heading) / kHeadings;
  return toBitmap(drawHull(hull, view));
}

/// The ship as it leaves a gate, in an atlas of its own.
void drawCloseUp(Results& results, const RecipeLine& ship, const Hull& hull) {
  const int scale = ship.whole("closeup");
  RecipeLine row;
  row.words = {fmt::format("{}_closeup", ship.word(0)), "demand"};
  row.settings["scale"] = std::to_string(scale);
  AtlasPacker packer;
  packer.add(row.words.front(), drawShip(hull, travel_rules::kHeadingFromGate, scale, HullView().rays),
             AtlasPacker::Edges::trimmed, kOverhang * scale);
  finishAtlas(results, packer, row);
}

/// An atlas that is one ship in all its headings, and its portraits.
Job shipJob(const Plan& plan, const RecipeLine& row, const std::string& recipe) {
  Job job;
  job.recipes = recipeFiles(plan, recipe);
  job.megabytes = 300;
  job.make = [&plan, row, recipe](Results& results) {
    const Hull hull = buildHull(readRecipe(plan, recipe));
    std::vector<Bitmap> headings(kHeadings);
    inParallel(kHeadings, [&](int i) { headings[size_t(i)] = drawShip(hull, i, 1, kMovingRays); });
    AtlasPacker packer;
    for (size_t i = 0; i < headings.size(); ++i)
      packer.add(fmt::format("{}_{:04}", row.word(0), i), std::move(headings[i]), AtlasPacker::Edges::trimmed,
                 kOverhang);
    finishAtlas(results, packer, row);
    if (row.has("closeup")) drawCloseUp(results, row, hull);
    drawPortraits(results, std::string(row.word(0)), hull);
  };
  return job;
}

/// The definitions of the icons that a line draws, each written "icon" or "name:icon".
std::string iconsOf(const InterfaceInputs& inputs, const RecipeLine& line) {
  Statement icons;
  for (const std::string& word : line.words) icons.words.push_back(word.substr(word.find(':') + 1));
  return inputs.usedBy({icons});
}

Job sheetJob(const Plan& plan, const InterfaceInputs& inputs, const RecipeLine& row,
             const std::string& recipe) {
  Job job;
  job.recipes = recipeFiles(plan, recipe);
  for (const RecipeLine& line : readRecipe(plan, recipe)) {
    for (std::string& file : modelFiles(plan, line)) job.recipes.push_back(std::move(file));
    if (line.word(0) == "icons") job.settings += iconsOf(inputs, line);
  }
  job.megabytes = row.whole("megabytes", 400);
  job.make = [&plan, row, recipe](Results& results) {
    AtlasPacker packer;
    Sheet sheet{plan, packer};
    for (const RecipeLine& line : readRecipe(plan, recipe)) drawingOf(line)(line, sheet);
    finishAtlas(results, packer, row);
  };
  return job;
}

}  // namespace

// world/atlases.txt lists every atlas of the world in the order in which the client knows them. Its art is
// world/atlases/NAME.txt, or a single ship, world/ships/NAME.txt.
void planWorld(Plan& plan, const InterfaceInputs& inputs) {
  for (const RecipeLine& row : readRecipe(plan, "world/atlases.txt")) {
    const std::string name(row.word(0)), sheet = fmt::format("world/atlases/{}.txt", name);
    const bool isSheet = std::filesystem::exists(plan.folder() / sheet);
    if (!isSheet && !std::filesystem::exists(plan.folder() / hullFile(name))) {
      plan.missing("textures/" + name);
      continue;
    }
    Job job = isSheet ? sheetJob(plan, inputs, row, sheet) : shipJob(plan, row, hullFile(name));
    job.name = "textures/" + name;
    job.edition = isSheet ? kEdition : kEdition + 3;
    job.settings += row.all();
    plan.add(std::move(job));
  }
}

}  // namespace quennary
