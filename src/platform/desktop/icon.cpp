/*
 * Draws the icon pixel by pixel from distances to shapes: pixelAt() lays a ring and then a ship
 * over the ground, and setWindowIcon() hands the result to SDL. The icon spans -1 to 1 in both
 * directions, and coverage() makes each edge one pixel soft.
 */
#include "platform/desktop/icon.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <vector>

namespace quennary {
namespace {

constexpr int kSize = 128;

struct Color {
  float red, green, blue;
};
constexpr Color kGround{10, 17, 28}, kRing{92, 200, 255}, kShip{232, 240, 248};

/// How much of a pixel lies inside a shape, from its distance to the edge (negative inside).
float coverage(float distance) { return std::clamp(0.5f - distance * kSize / 2, 0.f, 1.f); }

Color mixed(Color below, Color above, float part) {
  return {std::lerp(below.red, above.red, part), std::lerp(below.green, above.green, part),
          std::lerp(below.blue, above.blue, part)};
}

/// `x` and `y` run from -1 to 1.
Uint32 pixelAt(float x, float y) {
  const float radius = std::hypot(x, y), side = std::abs(x);
  // y grows downwards. The wings open from a tip at y = -0.6, and the tail cuts them off below
  // with a notch in the middle. The factors 0.92 and 0.88 turn differences along slopes into about
  // true distances.
  const float wing = (side - (y + 0.6f) * 0.42f) * 0.92f, tail = (y - 0.22f - side * 0.55f) * 0.88f;
  // The ring reaches from radius 0.77 to 0.91.
  Color color = mixed(kGround, kRing, coverage(std::abs(radius - 0.84f) - 0.07f));
  color = mixed(color, kShip, coverage(std::max(wing, tail)));
  return Uint32(coverage(radius - 0.98f) * 255) << 24 | Uint32(color.red) << 16 | Uint32(color.green) << 8 |
         Uint32(color.blue);
}

}  // namespace

void setWindowIcon(SDL_Window& window) {
  const auto centred = [](int pixel) { return (float(pixel) + 0.5f) * 2 / kSize - 1; };
  std::vector<Uint32> pixels;
  for (int y = 0; y < kSize; ++y)
    for (int x = 0; x < kSize; ++x) pixels.push_back(pixelAt(centred(x), centred(y)));
  // The surface only borrows the pixels, so the vector has to outlive it.
  SDL_Surface* const icon = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), kSize, kSize, 32, kSize * 4,
                                                               SDL_PIXELFORMAT_ARGB8888);
  if (!icon) return;
  SDL_SetWindowIcon(&window, icon);
  SDL_FreeSurface(icon);
}

}  // namespace quennary
