#pragma once

#include "content/tool/colour.h"
#include "content/tool/picture.h"
#include "content/tool/vector.h"

namespace quennary {

/// Fills a picture from a function of the place, counted in pixels from its middle. Four looks a pixel keep
/// thin lines smooth.
template <class At>
Picture painted(int width, int height, At&& at) {
  Picture picture(width, height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const Vec2 place{float(x) - float(width) / 2, float(y) - float(height) / 2};
      Pixel sum;
      for (const Vec2 step : {Vec2{0.25f, 0.25f}, Vec2{0.75f, 0.25f}, Vec2{0.25f, 0.75f}, Vec2{0.75f, 0.75f}})
        sum = sum + at(place + step);
      picture.at(x, y) = sum * 0.25f;
    }
  return picture;
}

/// Light of the screen's colours, without cover: it is added to what lies below.
inline Pixel glowing(Vec3 colour, float strength) {
  return {std::min(1.f, colour.x * strength), std::min(1.f, colour.y * strength),
          std::min(1.f, colour.z * strength), 0};
}
/// Something hot: its heart turns white as it gets stronger.
inline Pixel burning(Vec3 colour, float strength) {
  const float white = std::max(0.f, strength - 0.55f);
  return glowing({colour.x + white, colour.y + white, colour.z + white}, strength);
}
/// 1 in the middle of a line of this half width, fading like a bell.
inline float bell(float distance, float width) { return std::exp(-squared(distance / width)); }

/// A colour as it is shown, not in linear light.
inline Vec3 shownColour(uint32_t rgb) {
  return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255};
}

}  // namespace quennary
