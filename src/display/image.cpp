/*
 * Draws textured and plain rectangles by sending their corners through a matrix into four
 * vertices. Both draw() methods combine the parent's Look with the object's own and repeat the
 * quad while the look is bright and another() returns true. Images with parts go to drawParts()
 * instead.
 */
#include "display/image.h"

namespace quennary {

inline void Image::put(Renderer& renderer, const Matrix& m, Blend mode, uint32_t color) const {
  const float x0 = m.a * left_ + m.c * top_ + m.tx, y0 = m.b * left_ + m.d * top_ + m.ty;
  const float across = right_ - left_, down = bottom_ - top_;
  const float ax = m.a * across, ay = m.b * across, dx = m.c * down, dy = m.d * down;
  Vertex* const v = renderer.quads(*page_, mode, 1, color);
  v[0] = {x0, y0, u0_, v0_, color};
  v[1] = {x0 + ax, y0 + ay, u1_, v0_, color};
  v[2] = {x0 + ax + dx, y0 + ay + dy, u1_, v1_, color};
  v[3] = {x0 + dx, y0 + dy, u0_, v1_, color};
}

void Image::draw(Renderer& renderer, const Look& parent) {
  // This short way writes a single quad with the parent's packed colour and never calls another(),
  // so a bright parent has to take the longer way below.
  if (plain() && !parts_ && !parent.bright)
    return put(renderer, parent.matrix * matrix(), parent.blend, parent.packed);
  Look look = lookIn(parent);
  if (look.alpha <= 0) return;
  if (parts_) return drawParts(renderer, look);
  do put(renderer, look.matrix, look.blend, look.color());
  while (look.bright && look.another());
}

Quad::Quad(float width, float height, Rgb color, float opacity) : width_(width), height_(height) {
  tint = color;
  alpha = opacity;
}

void Quad::draw(Renderer& renderer, const Look& parent) {
  Look look = lookIn(parent);
  if (look.alpha <= 0 || width_ <= 0 || height_ <= 0) return;
  const Matrix& m = look.matrix;
  do {
    TexturePage& page = renderer.solidPage();
    // All four corners read the same point of the page, so the texture adds no pattern and the
    // vertex colour alone varies the result.
    const uint16_t u = page.across(page.whiteX), w = page.down(page.whiteY);
    Vertex* const v = renderer.quads(page, look.blend);
    const uint32_t color = look.color();
    const Point corners[4] = {m({0, 0}), m({width_, 0}), m({width_, height_}), m({0, height_})};
    for (int i = 0; i < 4; ++i) v[i] = {corners[i].x, corners[i].y, u, w, color};
  } while (look.bright && look.another());
}

}  // namespace quennary
