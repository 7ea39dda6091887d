#include "content/tool/texture_file.h"

#include <fmt/format.h>

#include "content/tool/world/art.h"
#include "content/tool/world/planet.h"
#include "content/tool/world/sky.h"

namespace quennary {
namespace {

constexpr int kEdition = 2;

Picture drawTexture(const RecipeLine& line) {
  const int size = line.whole("size", 2048);
  if (line.word(0) == "sky") return drawSky(line, size, size);
  if (line.word(0) == "planet") return sunk(line, drawPlanet(line, size, line.number("radius")));
  line.fail("a texture is a sky or a planet");
}

}  // namespace

// world/textures.txt: one line, one texture, below the folder of the asset store unless it names another.
void planTextures(Plan& plan) {
  for (const RecipeLine& line : readRecipe(plan, "world/textures.txt")) {
    Job job;
    job.name = fmt::format("{}/{}", line.text("folder", "web/game"), line.word(1));
    job.edition = kEdition;
    job.settings = line.all();
    job.megabytes = 450;
    job.make = [line, path = job.name + ".atf"](Results& results) {
      results.file(path, writeTexture(toBitmap(drawTexture(line), true)));
    };
    plan.add(std::move(job));
  }
}

}  // namespace quennary
