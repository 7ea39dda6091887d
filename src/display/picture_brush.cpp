#include "display/picture_brush.h"

namespace quennary {
namespace {

uint8_t byte(float part) { return uint8_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); }

}  // namespace

/// The colours between stops, worked out once.
class PictureBrush::Ramp {
 public:
  explicit Ramp(std::vector<Stop> stops) {
    if (stops.empty()) stops.push_back({0, 0, 0});
    for (size_t i = 1; i < stops.size(); ++i) stops[i].at = std::max(stops[i].at, stops[i - 1].at);
    size_t next = 0;
    for (int step = 0; step < kSteps; ++step) {
      const float at = float(step) / (kSteps - 1);
      while (next < stops.size() && stops[next].at <= at) ++next;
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
      if (top.alpha <= 0 && mix != Mix::replace) continue;
      uint8_t* const pixel = picture_.at(x, y);
      const float under = float(pixel[3]) / 255, rest = 1 - top.alpha;
      const float source[3] = {top.red, top.green, top.blue};
      for (int i = 0; i < 3; ++i) {
        const float below = float(pixel[i]) / 255;
        float result = source[i] + below * rest;
        if (mix == Mix::replace) result = source[i];
        if (mix == Mix::add) result = source[i] + below;
        if (mix == Mix::overlay) {
          const bool dark = 2 * below <= under;
          result = source[i] * (1 - under) + below * rest +
                   (dark ? 2 * source[i] * below
                         : under * top.alpha - 2 * (under - below) * (top.alpha - source[i]));
        }
        pixel[i] = byte(result);
      }
      pixel[3] = byte(mix == Mix::replace ? top.alpha : top.alpha + under * rest);
    }
}

template <class Get>
void PictureBrush::keep(Get&& part) {
  for (int y = 0; y < picture_.height; ++y)
    for (int x = 0; x < picture_.width; ++x) {
      const float kept = std::clamp(part(x, y), 0.f, 1.f);
      uint8_t* const pixel = picture_.at(x, y);
      for (int i = 0; i < 4; ++i) pixel[i] = uint8_t(float(pixel[i]) * kept + 0.5f);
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
  const float square = std::max(0.001f, way.x * way.x + way.y * way.y);
  each(mix, [&](Point p) { return ramp.at(((p.x - from.x) * way.x + (p.y - from.y) * way.y) / square); });
  return *this;
}

PictureBrush& PictureBrush::draw(const Picture& source, const Matrix& place, float alpha, Mix mix) {
  if (source.empty()) return *this;
  const Matrix back = place.inverse();
  // Between the four nearest pixels; outside there is nothing, which makes its edges smooth.
  each(mix, [&](Point p) {
    const Point at = back(p) - Point{0.5f, 0.5f};
    Color sum{0, 0, 0, 0};
    if (!(at.x > -1 && at.y > -1 && at.x < float(source.width) && at.y < float(source.height))) return sum;
    const int left = int(std::floor(at.x)), top = int(std::floor(at.y));
    const float across = at.x - float(left), down = at.y - float(top);
    for (int i = 0; i < 4; ++i) {
      const int x = left + i % 2, y = top + i / 2;
      if (x < 0 || y < 0 || x >= source.width || y >= source.height) continue;
      const float weight = (i % 2 ? across : 1 - across) * (i / 2 ? down : 1 - down) * alpha / 255;
      const uint8_t* const pixel = source.at(x, y);
      sum.red += float(pixel[0]) * weight, sum.green += float(pixel[1]) * weight;
      sum.blue += float(pixel[2]) * weight, sum.alpha += float(pixel[3]) * weight;
    }
    return sum;
  });
  return *this;
}

PictureBrush& PictureBrush::tile(const Picture& pattern) {
  if (pattern.empty()) return *this;
  each(Mix::over, [&](Point p) {
    const uint8_t* const pixel = pattern.at(int(p.x) % pattern.width, int(p.y) % pattern.height);
    return Color{float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, float(pixel[3]) / 255};
  });
  return *this;
}

PictureBrush& PictureBrush::keepWhere(const Picture& mask) {
  keep([&](int x, int y) { return x < mask.width && y < mask.height ? float(mask.at(x, y)[3]) / 255 : 0; });
  return *this;
}

PictureBrush& PictureBrush::keepEllipse(Point centre, Point radii, float turn) {
  const float sine = std::sin(turn), cosine = std::cos(turn);
  const float wide = std::max(radii.x, 0.001f), high = std::max(radii.y, 0.001f);
  keep([&](int x, int y) {
    const Point p = Point{float(x) + 0.5f, float(y) + 0.5f} - centre;
    const Point own{(p.x * cosine + p.y * sine) / wide, (p.y * cosine - p.x * sine) / high};
    // How far the edge is, from the slope of the distance there.
    const float far = own.length();
    const float slope = std::hypot(own.x / wide, own.y / high) / std::max(far, 1e-6f);
    return far <= 0 ? 1 : 0.5f - (far - 1) / std::max(slope, 1e-6f);
  });
  return *this;
}

PictureBrush& PictureBrush::keepSector(Point centre, float from, float to) {
  const float middle = (from + to) / 2, half = std::abs(to - from) / 2;
  const Point way{std::cos(middle), std::sin(middle)};
  keep([&](int x, int y) {
    const Point p = Point{float(x) + 0.5f, float(y) + 0.5f} - centre;
    const float along = p.x * way.x + p.y * way.y, aside = std::abs(p.y * way.x - p.x * way.y);
    const float angle = half - std::atan2(aside, along);
    // Pixels to the nearer edge, which is a straight line up to a quarter of a turn away.
    return 0.5f + p.length() * std::sin(std::clamp(angle, -1.5707963f, 1.5707963f));
  });
  return *this;
}

}  // namespace quennary
