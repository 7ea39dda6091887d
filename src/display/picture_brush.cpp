/*
 * Paints gradients into a picture in memory. radial() and linear() turn a pixel's place into a
 * part of the way and look up its colour in a Ramp built from the stops; each() blends that into
 * the pixel. Colours are multiplied by their alpha from the Ramp on, and the blending takes the
 * picture's pixels to be so too.
 */
#include "display/picture_brush.h"

namespace quennary {
namespace {

uint8_t byte(float part) { return uint8_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); }

}  // namespace

/// The colours between stops, worked out once.
class PictureBrush::Ramp {
 public:
  explicit Ramp(std::vector<Stop> stops) {
    // Without stops the whole ramp is opaque black.
    if (stops.empty()) stops.push_back({0, 0, 0});
    for (size_t i = 1; i < stops.size(); ++i) stops[i].at = std::max(stops[i].at, stops[i - 1].at);
    size_t next = 0;
    for (int step = 0; step < kSteps; ++step) {
      const float at = float(step) / (kSteps - 1);
      while (next < stops.size() && stops[next].at <= at) ++next;
      // Before the first stop and after the last both are the same one, so its colour goes on. Of
      // stops at one place the last wins, which makes a hard edge.
      const Stop &before = stops[next ? next - 1 : 0], &after = stops[std::min(next, stops.size() - 1)];
      const float way = after.at - before.at,
                  part = way > 0 ? std::clamp((at - before.at) / way, 0.f, 1.f) : 0;
      const float alpha = before.alpha + (after.alpha - before.alpha) * part;
      const auto channel = [&](int shift) {
        const float from = float(before.color >> shift & 255), to = float(after.color >> shift & 255);
        return (from + (to - from) * part) / 255 * alpha;
      };
      colors_[step] = {channel(16), channel(8), channel(0), alpha};
    }
  }
  Color at(float part) const { return colors_[int(std::clamp(part, 0.f, 1.f) * (kSteps - 1) + 0.5f)]; }

 private:
  static constexpr int kSteps = 1024;
  Color colors_[kSteps];
};

template <class Get>
void PictureBrush::each(Mix mix, Get&& color) {
  for (int y = 0; y < picture_.height; ++y)
    for (int x = 0; x < picture_.width; ++x) {
      const Color top = color(Point{float(x) + 0.5f, float(y) + 0.5f});
      if (top.alpha <= 0) continue;
      uint8_t* const pixel = picture_.at(x, y);
      const float under = float(pixel[3]) / 255, rest = 1 - top.alpha;
      const float source[3] = {top.red, top.green, top.blue};
      for (int i = 0; i < 3; ++i) {
        const float below = float(pixel[i]) / 255;
        // Added light can pass 1, as 0.5 on 0.6 does; byte() cuts it off.
        pixel[i] = byte(source[i] + (mix == Mix::add ? below : below * rest));
      }
      pixel[3] = byte(top.alpha + under * rest);
    }
}

PictureBrush& PictureBrush::radial(Point centre, float radius, std::vector<Stop> stops, Mix mix) {
  const Ramp ramp(std::move(stops));
  each(mix, [&](Point p) { return ramp.at((p - centre).length() / std::max(radius, 0.001f)); });
  return *this;
}

PictureBrush& PictureBrush::linear(Point from, Point to, std::vector<Stop> stops, Mix mix) {
  const Ramp ramp(std::move(stops));
  const Point way = to - from;
  // Dividing by the squared length makes the projection a part: from (0, 0) to (10, 0), x = 5
  // gives 50 / 100. The floor avoids dividing by 0 when both ends meet.
  const float square = std::max(0.001f, way.x * way.x + way.y * way.y);
  each(mix, [&](Point p) { return ramp.at(((p.x - from.x) * way.x + (p.y - from.y) * way.y) / square); });
  return *this;
}

}  // namespace quennary
