/*
 * Plans a job for each line of world/textures.txt, which draws a sky or a planet, and one for each
 * shot or missile of two weapon atlases, which draws its strengths as single pictures. Planning
 * only reads recipes and fills in jobs; the drawing waits in each job's make function. These
 * therefore keep copies of their lines, while stillsJob holds the plan by reference, so the plan
 * must outlive its jobs.
 */
#include "content/tool/texture_file.h"

#include <fmt/format.h>

#include "content/tool/world/art.h"
#include "content/tool/world/planet.h"
#include "content/tool/world/sky.h"

namespace quennary {
namespace {

constexpr int kEdition = 5;

Picture drawTexture(const RecipeLine& line) {
  const int size = line.whole("size", 2048);
  if (line.word(0) == "sky") return drawSky(line, size, size);
  if (line.word(0) == "planet") return sunk(line, drawPlanet(line, size, line.number("radius")));
  line.fail("a texture is a sky or a planet");
}

/// Every strength of a shot as a picture of its own, large, for the window that compares weapons.
Job stillsJob(const Plan& plan, const RecipeLine& line) {
  constexpr int kSide = 300;
  constexpr float kLargest = 1.42f;  // level d beside level a
  RecipeLine large = line;
  large.settings["levels"] = "abcd";
  large.settings["frames"] = "1";
  // Fits the largest level into 96% of the side: with the defaults 288 / (72 * 1.42 * 1) gives
  // 2.817.
  large.settings["scale"] =
      fmt::format("{:.3f}", 0.96f * kSide / (line.number("height", 72) * kLargest * line.number("scale", 1)));
  Job job;
  job.name = fmt::format("ui/weaponeffects/{}", line.word(1));
  job.edition = 4;
  // Taken after the changes above, so that the job's settings include them.
  job.settings = large.all();
  job.recipes = modelFiles(plan, line);
  job.make = [&plan, large](Results& results) {
    AtlasPacker packer;
    Sheet sheet{plan, packer};
    drawingOf(large)(large, sheet);
    const Atlas atlas = packer.pack("stills");
    for (const AtlasFrame& frame : atlas.frames) {
      Bitmap still(kSide, kSide);
      const int width = frame.frameWidth ? frame.frameWidth : frame.width,
                height = frame.frameHeight ? frame.frameHeight : frame.height;
      // Centres the whole frame, not the trimmed part. With a width of 280 and a frameX of -12,
      // the copy starts at 10 + 12 = 22.
      const int left = (kSide - width) / 2 - frame.frameX, top = (kSide - height) / 2 - frame.frameY;
      for (int y = 0; y < frame.height; ++y)
        std::copy_n(atlas.image.row(frame.y + y) + frame.x * 4, frame.width * 4,
                    still.row(top + y) + left * 4);
      results.file(
          fmt::format("ui/station/weaponeffects/{}.png", frame.name.substr(0, frame.name.rfind('_'))),
          writePng(still));
    }
  };
  return job;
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
      addTexture(results, path, toBitmap(drawTexture(line), true), Art::rendered, line.whole("scale", 1));
    };
    plan.add(std::move(job));
  }
  for (const char* shots : {"world/atlases/weapon01.txt", "world/atlases/weapon02.txt"})
    for (const RecipeLine& line : readRecipe(plan, shots))
      if (line.word(0) == "shot" || line.word(0) == "missile") plan.add(stillsJob(plan, line));
}

}  // namespace quennary
