/*
 * Scatters hexagons at fixed corners, all transparent, and lets animate() bring them in with
 * tweens that differ in length, delay and final alpha. The tweens belong to scope_.
 */
#include "game/station/frame/widgets/hex_bg.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

constexpr Point kCorners[] = {{58, 0},   {8, 30},    {173, 0}, {173, 92}, {0, 120},
                              {50, 149}, {173, 150}, {0, 177}, {123, 180}};

// Draws in steps of a thousandth of the span and stays just below `most`: between(0.1, 0.4) gives
// at most 0.3997.
double between(double least, double most) { return least + (most - least) * Utils::rand(0, 999) / 1000; }

}  // namespace

HexBgUI::HexBgUI() {
  touchable = includeInLayout = false;
  tint = theme::kLine;
  for (const Point corner : kCorners) {
    const auto hexagon = add(stationImage("hex_bg_icon"));
    hexagon->moveTo(corner.x, corner.y);
    hexagon->alpha = 0;
  }
  // Comes after the loop, since the middle depends on where the hexagons lie.
  centrePivot();
}

void HexBgUI::animate(double delay) {
  // Drops the tweens of an earlier call, which would otherwise compete with the new ones.
  scope_.reset();
  for (const DisplayObjectPtr& hexagon : children())
    Global::engine->motion.tween(scope_, hexagon, between(0.1, 0.4))
        .from("scale", 0)
        .from("alpha", 0)
        .to("scale", 1)
        .to("alpha", between(0.1, 0.4))
        .delay(delay + between(0.01, 0.41))
        .ease(Ease::linear);
}

}  // namespace quennary
