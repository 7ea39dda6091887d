/*
 * Holds what the drawing functions share. It finds the function for a line's first word, puts
 * together the recipe of a model and lists the files behind it, and lets far pictures sink into
 * the haze on their way to the atlas.
 */
#include "content/tool/world/drawings.h"

#include <algorithm>

#include "content/tool/world/paint.h"

namespace quennary {

Picture sunk(const RecipeLine& line, Picture picture) {
  const float sinks = line.number("far");
  if (sinks <= 0) return picture;
  // Colours are already multiplied by their cover, so the haze is weighted by pixel.a and the
  // cover itself stays. With far=0.5 a colour keeps half and gains half the haze times its cover;
  // where the cover is 0 no haze appears.
  const Vec3 air = shownColour(line.rgb("haze", 0x091626)) * sinks;
  for (Pixel& pixel : picture.pixels())
    pixel = Pixel{pixel.r, pixel.g, pixel.b, 0} * (1 - sinks) +
            Pixel{air.x * pixel.a, air.y * pixel.a, air.z * pixel.a, pixel.a};
  return picture;
}

void Sheet::add(const RecipeLine& line, Picture picture) {
  atlas.add(std::string(line.word(1)), toBitmap(sunk(line, std::move(picture)), line.has("dither")));
}

std::vector<RecipeLine> modelOf(const Plan& plan, const RecipeLine& line) {
  std::vector<RecipeLine> recipe;
  for (const char* setting : {"from", "with"})
    if (line.has(setting))
      for (RecipeLine& one : readRecipe(plan, line.text(setting))) recipe.push_back(std::move(one));
  for (const char* material : {"hull", "trim", "hot", "lamp"}) {
    const std::string colour = line.text(material);
    if (colour.empty()) continue;
    // Searched from the back, so a material in with= is found before one in from=. The copy keeps
    // the other words of that line and goes to the end of the recipe.
    const auto known = std::find_if(recipe.rbegin(), recipe.rend(), [&](const RecipeLine& one) {
      return one.word(0) == "mat" && one.word(1) == material;
    });
    if (known == recipe.rend()) line.fail(std::string("the model has no material ") + material);
    RecipeLine painted = *known;
    painted.words[2] = colour;
    recipe.push_back(std::move(painted));
  }
  return recipe;
}

// Must cover from= and with=, which modelOf() reads; more= and person= count here alone. A file
// may be listed twice.
std::vector<std::string> modelFiles(const Plan& plan, const RecipeLine& line) {
  std::vector<std::string> files;
  for (const char* setting : {"from", "with", "more"})
    if (line.has(setting))
      for (std::string& one : recipeFiles(plan, line.text(setting))) files.push_back(std::move(one));
  if (line.has("person"))
    for (std::string& one : pilotFiles(plan)) files.push_back(std::move(one));
  return files;
}

DrawLine drawingOf(const RecipeLine& line) {
  static constexpr std::pair<std::string_view, DrawLine> kDrawings[] = {
      {"hull", drawHullLine},       {"rock", drawRockLine},   {"planet", drawPlanetLine},
      {"cloud", drawCloudLine},     {"blast", drawBlastLine}, {"shot", drawShotLine},
      {"missile", drawMissileLine}, {"bomb", drawBombLine},   {"effect", drawEffectLine},
      {"burst", drawBurstLine},     {"gate", drawGateLine},   {"belt", drawBeltLine},
      {"sky", drawSkyLine},         {"pilot", drawPilotLine}, {"icons", drawIconsLine},
  };
  for (const auto& [word, draw] : kDrawings)
    if (line.word(0) == word) return draw;
  line.fail("nothing draws this");
}

}  // namespace quennary
