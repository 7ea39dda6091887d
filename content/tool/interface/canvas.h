#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "content/tool/interface/shape.h"
#include "content/tool/picture.h"

namespace quennary {

/// A colour as the screen shows it, not yet multiplied by alpha.
struct Ink {
  float r = 0, g = 0, b = 0, a = 1;
  Ink faded(float by) const { return {r, g, b, a * by}; }
};
constexpr Ink ink(uint32_t rgb, float alpha = 1) {
  return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
}
Ink mixed(Ink from, Ink to, float part);
inline Ink lighter(Ink of, float part) { return mixed(of, {1, 1, 1, of.a}, part); }
inline Ink darker(Ink of, float part) { return mixed(of, {0, 0, 0, of.a}, part); }

/// What colour a place of a shape gets.
using Paint = std::function<Ink(Vec2)>;

/// Draws shapes on a picture. Places and sizes are in units of the interface; `density` pixels make one unit,
/// and `corner` is the place that lies at the picture's top left.
class Canvas {
 public:
  Canvas(Picture& picture, float density, Vec2 corner = {})
      : picture_(picture), density_(density), corner_(corner) {}

  void fill(const Shape& shape, const Paint& paint);
  /// The paint is also told how far inside the place lies.
  void fillDeep(const Shape& shape, const std::function<Ink(Vec2, float distance)>& paint);
  void fill(const Shape& shape, Ink colour) {
    fill(shape, [colour](Vec2) { return colour; });
  }
  /// Light around the shape that fades within this distance. It adds colour, but covers nothing.
  void glow(const Shape& shape, Ink colour, float reach);
  /// The shape's shadow, soft over this distance.
  void shadow(const Shape& shape, float reach, float down, float opacity);
  void light(const Shape& shape, const Paint& paint);  ///< as fill(), but adds light

  Picture& picture() { return picture_; }
  float density() const { return density_; }
  Vec2 corner() const { return corner_; }

 private:
  /// Visits all pixels within `reach` of a box with their places.
  void each(Box area, float reach, const std::function<void(Pixel&, Vec2)>& visit);

  Picture& picture_;
  float density_;
  Vec2 corner_;
};

/// Lays a colour over a pixel, covering this part of it.
inline void lay(Pixel& pixel, Ink colour, float cover) {
  const float a = colour.a * cover, rest = 1 - a;
  pixel = {colour.r * a + pixel.r * rest, colour.g * a + pixel.g * rest, colour.b * a + pixel.b * rest,
           a + pixel.a * rest};
}

}  // namespace quennary
