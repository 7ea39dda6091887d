#include <fmt/format.h>

#include <algorithm>

#include "content/tool/interface/recipes.h"
#include "content/tool/texture_file.h"
#include "content/tool/world/art.h"
#include "content/tool/world/hull.h"

namespace quennary {
namespace {

constexpr int kEdition = 3;  // of all drawings; one that changes alone has its own "edition" in its recipe

std::string hullFile(std::string_view name) { return fmt::format("world/ships/{}.txt", name); }

void finishAtlas(Results& results, AtlasPacker& packer, const RecipeLine& row) {
  const std::string name(row.word(0));
  const Atlas atlas = packer.pack(name);
  std::vector<std::string> also;
  if (row.has("demand")) also.push_back(fmt::format("textures/web_{}.atf", name));
  if (row.has("assets")) {  // the same art through the asset store, which reads its description beside it
    also.push_back(fmt::format("web/game/{}.atf", name));
    results.file(fmt::format("web/game/{}.xml", name), atlasXml(atlas));
  }
  results.file(fmt::format("textures/{}.atf", name), writeTexture(atlas.image, row.whole("scale", 1)),
               std::move(also));
  std::vector<std::string> use;
  for (const char* word : {"preload", "sector", "demand"})
    if (row.has(word)) use.emplace_back(word);
  results.part("atlases", atlasEntry(atlas, use));
}

/// The pictures that shops and hangars show of a ship.
void drawPortraits(Results& results, const std::string& name, const Hull& hull) {
  const struct {
    const char* folder;
    int width, height;
  } kinds[] = {{"default", 165, 165}, {"xsmall", 96, 74}};
  for (const auto& kind : kinds) {
    HullView view;
    view.heading = -0.5f;
    view.width = kind.width;
    view.height = kind.height;
    view.scale = float(std::min(kind.width, kind.height * 5 / 4)) / float(hull.frame) * 0.98f;
    results.file(fmt::format("ui/station/{}/{}.png", kind.folder, name),
                 writePng(toBitmap(drawHull(hull, view))));
  }
}

/// An atlas that is one ship in all its headings.
Job shipJob(const Plan& plan, const RecipeLine& row, const std::string& recipe) {
  Job job;
  job.recipes = recipeFiles(plan, recipe);
  job.megabytes = 300;
  job.make = [&plan, row, recipe](Results& results) {
    constexpr int kHeadings = 48;
    const Hull hull = buildHull(readRecipe(plan, recipe));
    AtlasPacker packer;
    Sheet sheet{plan, packer};
    RecipeLine name;
    name.words = {"hull", std::string(row.word(0))};
    sheet.frames(name, kHeadings, [&](int i) {
      HullView view;
      view.rays = kMovingRays;
      view.heading = 2 * kPi * float(i) / kHeadings;
      return drawHull(hull, view);
    });
    finishAtlas(results, packer, row);
    drawPortraits(results, std::string(row.word(0)), hull);
  };
  return job;
}

Job sheetJob(const Plan& plan, const RecipeLine& row, const std::string& recipe) {
  Job job;
  job.recipes = recipeFiles(plan, recipe);
  for (const RecipeLine& line : readRecipe(plan, recipe)) {
    for (std::string& file : modelFiles(plan, line)) job.recipes.push_back(std::move(file));
    if (line.word(0) == "icons")
      for (std::string& file : sharedInterfaceRecipes(plan)) job.recipes.push_back(std::move(file));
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
void planWorld(Plan& plan) {
  for (const RecipeLine& row : readRecipe(plan, "world/atlases.txt")) {
    const std::string name(row.word(0)), sheet = fmt::format("world/atlases/{}.txt", name);
    const bool isSheet = std::filesystem::exists(plan.folder() / sheet);
    if (!isSheet && !std::filesystem::exists(plan.folder() / hullFile(name))) {
      plan.missing("textures/" + name);
      continue;
    }
    Job job = isSheet ? sheetJob(plan, row, sheet) : shipJob(plan, row, hullFile(name));
    job.name = "textures/" + name;
    job.edition = kEdition;
    job.settings = row.all();
    plan.add(std::move(job));
  }
}

}  // namespace quennary
