#pragma once

#include <cstdint>

#include "content/tool/picture.h"
#include "content/tool/vector.h"

namespace quennary {

inline float toLinear(float shown) {
  return shown <= 0.04045f ? shown / 12.92f : std::pow((shown + 0.055f) / 1.055f, 2.4f);
}
inline float toDisplay(float linear) {
  linear = unitRange(linear);
  return linear <= 0.0031308f ? linear * 12.92f : 1.055f * std::pow(linear, 1 / 2.4f) - 0.055f;
}
/// A colour as people write it, 0xD6301A, in linear light.
inline Vec3 colourOf(uint32_t rgb) {
  return {toLinear(float(rgb >> 16 & 255) / 255), toLinear(float(rgb >> 8 & 255) / 255),
          toLinear(float(rgb & 255) / 255)};
}
inline float brightness(Vec3 c) { return 0.2126f * c.x + 0.7152f * c.y + 0.0722f * c.z; }

/// The curve of film: light of any strength becomes 0 to 1, bright colours keep their hue.
inline Vec3 exposed(Vec3 c) {
  const auto curve = [](float v) {
    v = std::max(0.f, v);
    return unitRange(v * (2.51f * v + 0.03f) / (v * (2.43f * v + 0.59f) + 0.14f));
  };
  return {curve(c.x), curve(c.y), curve(c.z)};
}

/// Exposed light as a pixel. First to display colour, then multiplied, as the renderer blends.
inline Pixel toPixel(Vec3 c, float alpha) {
  return {toDisplay(c.x) * alpha, toDisplay(c.y) * alpha, toDisplay(c.z) * alpha, alpha};
}

}  // namespace quennary
