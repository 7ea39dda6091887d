#include "display/snapshot.h"

namespace quennary {

TexturePtr snapshot(Renderer& renderer, DisplayObject& object, float scale) {
  constexpr float kLongestSide = 4096;
  const Rect bounds = object.localBounds();
  const float width = std::ceil(bounds.width * scale), height = std::ceil(bounds.height * scale);
  if (!(width > 0 && height > 0 && width <= kLongestSide && height <= kLongestSide)) return nullptr;

  // In its own coordinates: its place, turn and size in the parent are taken out again.
  Look look;
  look.matrix = Matrix{scale, 0, 0, scale, -bounds.x * scale, -bounds.y * scale} * object.matrix().inverse();
  const auto page = TexturePage::create(int(width), int(height));
  renderer.begin(page);
  object.render(renderer, look);
  Picture picture = renderer.read();
  renderer.end();
  // From a copy, since one that was drawn would be gone with the graphics context.
  return std::make_shared<Texture>(TexturePage::create(std::move(picture)), Rect{0, 0, width, height}, Rect{},
                                   scale);
}

}  // namespace quennary
