/*
 * Checks that ships point where their heading says, that lamps shed light round them, and that the
 * world recipes in the content folder can be read. The ship tests build one hull from lines made
 * in code by line and lampShip, draw it with drawHull and look at the pixels.
 */
#include <gtest/gtest.h>

#include "content/tool/world/art.h"
#include "content/tool/world/hull.h"

namespace quennary {
namespace {

RecipeLine line(std::vector<std::string> words, std::map<std::string, std::string, std::less<>> settings,
                std::vector<Vec2> points = {}) {
  return {std::move(words), std::move(settings), std::move(points), "test:1"};
}

/// A long grey body with a red lamp at its bow.
Hull lampShip() {
  return buildHull({line({"hull"}, {{"length", "40"}, {"frame", "48"}, {"detail", "4"}}),
                    line({"mat", "grey", "808080"}, {}), line({"mat", "red", "FF0000"}, {}),
                    line({"plate", "grey"}, {{"z", "6"}}, {{45, 0}, {45, 8}, {-45, 8}, {-45, 0}}),
                    line({"light", "red"}, {{"r", "5"}, {"k", "6"}}, {{36, 0}})});
}

TEST(Ships, TurnClockwiseFromTheRight) {
  const Hull hull = lampShip();
  const struct {
    float degrees;
    int x, y;  // where the bow must lie
  } headings[] = {{0, 1, 0}, {90, 0, 1}, {180, -1, 0}, {270, 0, -1}};
  for (const auto& [degrees, towardsX, towardsY] : headings) {
    HullView view;
    view.heading = degrees * kPi / 180;
    view.rays = 2;
    const Picture picture = drawHull(hull, view);
    // Adds up the offsets from the middle of the picture, each weighted by how much red exceeds
    // blue. Grey has none to spare, so only the lamp pulls the sum. For 48 pixels the middle is (0
    // + 47) / 2 = 23.5.
    Vec2 redness;
    for (int y = 0; y < picture.height(); ++y)
      for (int x = 0; x < picture.width(); ++x) {
        const Pixel pixel = picture.at(x, y);
        const float red = std::max(0.f, pixel.r - pixel.b);
        redness = redness + Vec2{float(x) - 23.5f, float(y) - 23.5f} * red;
      }
    const float along = redness.x * float(towardsX) + redness.y * float(towardsY);
    // The sum must point within about 26 degrees of the expected side; a picture without red fails
    // too, as 0 is not above 0. Rows count downwards, so (0, 1) at 90 degrees is a clockwise turn.
    EXPECT_GT(along, 0.9f * length(redness)) << degrees;
  }
}

TEST(Ships, HalosAddLightWithoutCover) {
  const Picture picture = drawHull(lampShip(), {});
  float halo = 0;
  // Only pixels without cover count, so the lamp itself can't pass for its halo.
  for (const Pixel& pixel : picture.pixels())
    if (pixel.a == 0) halo = std::max(halo, pixel.r);
  EXPECT_GT(halo, 0.05f);
}

// A recipe with a slip would otherwise be found only by a build of everything.
TEST(Recipes, AllCanBeReadAndDrawn) {
  const Plan plan("content");
  for (const std::string& file : plan.list("world/atlases", ".txt"))
    for (const RecipeLine& one : readRecipe(plan, file)) {
      EXPECT_NO_THROW(drawingOf(one)) << one.place;
      EXPECT_NO_THROW(modelFiles(plan, one)) << one.place;
    }
  // These recipes are only read, not drawn.
  for (const char* folder : {"world/ships", "world/models"})
    for (const std::string& file : plan.list(folder, ".txt")) EXPECT_NO_THROW(readRecipe(plan, file)) << file;
}

}  // namespace
}  // namespace quennary
