#include "content/tool/interface/canvas.h"

#include <algorithm>
#include <cmath>

namespace quennary {

Ink mixed(Ink from, Ink to, float part) {
  return {from.r + (to.r - from.r) * part, from.g + (to.g - from.g) * part, from.b + (to.b - from.b) * part,
          from.a + (to.a - from.a) * part};
}

void Canvas::each(Box area, float reach, const std::function<void(Pixel&, Vec2)>& visit) {
  const Box box = area.inset(-reach - 1 / density_);
  const auto pixels = [&](float place, int limit) {
    return std::clamp(int(std::floor(place * density_)), 0, limit);
  };
  const int left = pixels(box.x - corner_.x, picture_.width()),
            top = pixels(box.y - corner_.y, picture_.height());
  const int right = pixels(box.right() - corner_.x + 1, picture_.width());
  const int bottom = pixels(box.bottom() - corner_.y + 1, picture_.height());
  for (int y = top; y < bottom; ++y)
    for (int x = left; x < right; ++x)
      visit(picture_.at(x, y), {corner_.x + (x + 0.5f) / density_, corner_.y + (y + 0.5f) / density_});
}

void Canvas::fill(const Shape& shape, const Paint& paint) {
  fillDeep(shape, [&](Vec2 place, float) { return paint(place); });
}

void Canvas::fillDeep(const Shape& shape, const std::function<Ink(Vec2, float distance)>& paint) {
  each(shape.around(), 0, [&](Pixel& pixel, Vec2 place) {
    const float distance = shape(place), cover = std::clamp(distance * density_ + 0.5f, 0.f, 1.f);
    if (cover > 0) lay(pixel, paint(place, distance), cover);
  });
}

void Canvas::light(const Shape& shape, const Paint& paint) {
  each(shape.around(), 0, [&](Pixel& pixel, Vec2 place) {
    const float cover = std::clamp(shape(place) * density_ + 0.5f, 0.f, 1.f);
    if (cover <= 0) return;
    const Ink colour = paint(place);
    const float a = colour.a * cover;
    pixel.r = std::min(1.f, pixel.r + colour.r * a);
    pixel.g = std::min(1.f, pixel.g + colour.g * a);
    pixel.b = std::min(1.f, pixel.b + colour.b * a);
  });
}

void Canvas::glow(const Shape& shape, Ink colour, float reach) {
  each(shape.around(), reach, [&](Pixel& pixel, Vec2 place) {
    const float distance = shape(place);
    if (distance >= 0 || distance <= -reach) return;
    const float part = 1 + distance / reach, strength = colour.a * part * part;
    pixel.r = std::min(1.f, pixel.r + colour.r * strength);
    pixel.g = std::min(1.f, pixel.g + colour.g * strength);
    pixel.b = std::min(1.f, pixel.b + colour.b * strength);
  });
}

void Canvas::shadow(const Shape& shape, float reach, float down, float opacity) {
  const Shape cast = shape.moved({0, down});
  each(cast.around(), reach, [&](Pixel& pixel, Vec2 place) {
    const float distance = cast(place);
    const float part = distance >= 0 ? 1 : std::max(0.f, 1 + distance / reach);
    if (part > 0) lay(pixel, {0, 0, 0, opacity}, part * part);
  });
}

}  // namespace quennary
