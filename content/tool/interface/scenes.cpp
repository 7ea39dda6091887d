/*
 * Composes scenes from the recipes in interface/scenes and writes each as a picture or a texture.
 * planScenes reads the lines, checks that the first is `scene`, and lists the files that the job
 * depends on. When the job runs, drawScene paints the lines over each other in their order, so a
 * later line covers an earlier one; the blurred `far` texture and the smaller copies are then made
 * from that same full-size drawing.
 */
#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "content/tool/interface/interface.h"
#include "content/tool/texture_file.h"
#include "content/tool/world/art.h"
#include "content/tool/world/hull.h"
#include "content/tool/world/planet.h"
#include "content/tool/world/sky.h"

namespace quennary {

namespace {

Picture drawScene(const Plan& plan, const std::vector<RecipeLine>& lines) {
  const int width = lines.front().whole("width", 1280), height = lines.front().whole("height", 800);
  Picture scene(width, height);
  // In a recipe, x and y name the middle of a thing, not its corner.
  const auto place = [&](const RecipeLine& line, const Picture& picture) {
    scene.draw(picture, line.whole("x") - picture.width() / 2, line.whole("y") - picture.height() / 2);
  };
  for (const RecipeLine& line : lines) {
    const std::string_view kind = line.word(0);
    // The first line was read above for the size, and copies are written by the job after the
    // scene is done.
    if (kind == "scene" || kind == "copy") continue;
    if (kind == "sky") {
      // The sky is a square as long as the longer side, centred. For 1280 by 800 it is drawn at y
      // = -240, so 240 rows are lost above and below.
      const int side = std::max(width, height);
      scene.draw(drawSky(line, side), (width - side) / 2, (height - side) / 2);
    } else if (kind == "planet") {
      const int size = line.whole("size", 512);
      place(line, sunk(line, drawPlanet(line, size, line.number("radius", float(size) * 0.42f))));
    } else if (kind == "hull") {
      HullView view;
      view.scale = line.number("scale", 1);
      view.width = line.whole("width");
      view.height = line.whole("height");
      view.heading = line.number("heading") * kPi / 180;
      const Hull hull = buildHull(modelOf(plan, line));
      if (view.width == 0) view.width = view.height = int(float(hull.frame) * view.scale);
      place(line, sunk(line, drawHull(hull, view)));
    } else if (kind == "deck") {
      place(line, drawDeck(modelOf(plan, line), line.whole("width", width), line.whole("height", height)));
    } else if (kind == "shade") {  // the lower edge grows dark: words stand there
      const int high = line.whole("height", 160);
      for (int y = height - high; y < height; ++y) {
        // The square makes the shade begin softly: halfway down the strip it is 0.8 * 0.25 = 0.2,
        // and it nears 0.8 at the lower edge. It darkens only what earlier lines drew.
        const float dark = 0.8f * squared(float(y - height + high) / float(high));
        for (int x = 0; x < width; ++x) {
          Pixel& pixel = scene.at(x, y);
          pixel = Pixel{0.01f, 0.02f, 0.04f, 1} * dark + pixel * (1 - dark);
        }
      }
    } else {
      line.fail(fmt::format("a scene has no \"{}\"", kind));
    }
  }
  return scene;
}

/// What stands far behind something else: a small copy without any detail.
Picture farAway(const Picture& scene, int width) {
  Picture small = scene.scaled(width, width * scene.height() / scene.width());
  for (int round = 0; round < 3; ++round) {
    // Each round reads from a copy, as otherwise pixels blurred a moment ago would flow into their
    // neighbours. Beyond the edge the nearest pixel is repeated, which keeps the borders from
    // growing dark.
    const Picture from = small;
    for (int y = 0; y < small.height(); ++y)
      for (int x = 0; x < small.width(); ++x) {
        Pixel sum;
        for (int v = -1; v <= 1; ++v)
          for (int u = -1; u <= 1; ++u)
            sum = sum +
                  from.at(std::clamp(x + u, 0, from.width() - 1), std::clamp(y + v, 0, from.height() - 1));
        small.at(x, y) = sum * (1.f / 9);
      }
  }
  return small;
}

std::string writePicture(const std::string& path, const Bitmap& bitmap) {
  if (path.ends_with(".jpg")) return writeJpeg(bitmap);
  return path.ends_with(".webp") ? writeWebp(bitmap) : writePng(bitmap);
}

/// A smaller one of the same picture. What is too high for it is cut off at the lower edge.
void writeCopy(Results& results, const RecipeLine& line, const Picture& scene) {
  const std::string path(line.word(1));
  // `whole` keeps the proportions. From 1280 by 800, a width of 640 gives 400 rows; a height of
  // 360 then drops the lowest 40, and without a height all rows stay.
  const int width = line.whole("width"), whole = width * scene.height() / scene.width();
  const Picture copy = scene.scaled(width, whole).cut(0, 0, width, line.whole("height", whole));
  results.file(path, writePicture(path, toBitmap(copy)));
}

}  // namespace

void planScenes(Plan& plan) {
  for (const std::string& recipe : plan.list("interface/scenes", ".txt")) {
    const std::vector<RecipeLine> lines = readRecipe(plan, recipe);
    if (lines.empty() || lines.front().word(0) != "scene")
      throw std::runtime_error(recipe + " does not begin with \"scene PATH\"");
    Job job;
    job.name = recipe.substr(0, recipe.size() - 4);
    job.recipes = recipeFiles(plan, recipe);
    // Hulls and decks are built from model files, so these are listed beside the recipe's own.
    for (const RecipeLine& line : lines)
      if (line.word(0) == "hull" || line.word(0) == "deck")
        for (const std::string& file : modelFiles(plan, line)) job.recipes.push_back(file);
    job.edition = 6;
    job.megabytes = 900;
    // The lines are copied because they end with this turn of the loop. The plan is held by
    // reference and must outlive the job.
    job.make = [&plan, lines](Results& results) {
      const std::string path(lines.front().word(1));
      const Picture drawn = drawScene(plan, lines);
      const Bitmap scene = toBitmap(drawn);
      if (const std::string far = lines.front().text("far"); !far.empty())
        addTexture(results, far, toBitmap(farAway(drawn, 640), true), Art::rendered);
      // Only textures keep the light around lamps and engines where a scene has no sky.
      if (path.ends_with(".atf"))
        addTexture(results, path, scene, Art::rendered);
      else
        results.file(path, writePicture(path, scene));
      for (const RecipeLine& line : lines)
        if (line.word(0) == "copy") writeCopy(results, line, drawn);
    };
    plan.add(std::move(job));
  }
}

}  // namespace quennary
