#pragma once

#include "display/renderer.h"

namespace quennary {

/// One particle as it is drawn: the texture's middle at `place`, `scale` times its size.
struct Speck {
  Point place;
  float scale, turn;
  float red, green, blue, alpha;
};

/// Draws many of one texture in one go; `speck(i)` gives each.
template <class Get>
void drawSpecks(Renderer& renderer, Look look, const Texture& texture, size_t count, Get&& speck) {
  if (count == 0 || look.alpha <= 0) return;
  TexturePage& page = *texture.page();
  const Rect &region = texture.region(), &inner = texture.inner();
  const uint16_t u0 = page.across(region.x), u1 = page.across(region.right());
  const uint16_t v0 = page.down(region.y), v1 = page.down(region.bottom());
  const float left = inner.x - texture.width() / 2, top = inner.y - texture.height() / 2;
  const Matrix& m = look.matrix;
  do {
    Vertex* v = renderer.quads(page, look.blend, count);
    for (size_t i = 0; i < count; ++i, v += 4) {
      const Speck s = speck(i);
      Look own;
      own.red = s.red * look.red, own.green = s.green * look.green, own.blue = s.blue * look.blue;
      own.alpha = std::clamp(s.alpha, 0.f, 1.f) * look.alpha;
      own.blend = look.blend;
      const uint32_t color = own.color();
      float sine = 0, cosine = 1;
      if (s.turn != 0) turnOf(s.turn, sine, cosine);
      const Point right{(m.a * cosine + m.c * sine) * s.scale, (m.b * cosine + m.d * sine) * s.scale};
      const Point below{(m.c * cosine - m.a * sine) * s.scale, (m.d * cosine - m.b * sine) * s.scale};
      const Point corner = m(s.place) + right * left + below * top;
      const Point wide = right * inner.width, high = below * inner.height;
      v[0] = {corner.x, corner.y, u0, v0, color};
      v[1] = {corner.x + wide.x, corner.y + wide.y, u1, v0, color};
      v[2] = {corner.x + wide.x + high.x, corner.y + wide.y + high.y, u1, v1, color};
      v[3] = {corner.x + high.x, corner.y + high.y, u0, v1, color};
    }
  } while (look.bright && look.another());
}

/// When particles are born: evenly, however long the frames are.
class Births {
 public:
  void reset() { owed_ = 0; }
  /// Tells for each one born in this time how long ago that was.
  template <class Bear>
  void pass(double seconds, double perSecond, Bear&& bear) {
    if (seconds <= 0 || perSecond <= 0) return;
    owed_ += seconds * perSecond;
    for (; owed_ >= 1; owed_ -= 1) bear(std::min(seconds, (owed_ - 1) / perSecond));
  }

 private:
  double owed_ = 0;
};

}  // namespace quennary
