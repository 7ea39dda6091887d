#pragma once

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>

namespace quennary {

struct Point {
  float x = 0, y = 0;
  friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
  friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
  friend Point operator*(Point a, float factor) { return {a.x * factor, a.y * factor}; }
  friend bool operator==(Point, Point) = default;
  float length() const { return std::hypot(x, y); }
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  float right() const { return x + width; }
  float bottom() const { return y + height; }
  Point centre() const { return {x + width / 2, y + height / 2}; }
  bool empty() const { return width <= 0 || height <= 0; }
  bool contains(Point p) const { return p.x >= x && p.y >= y && p.x < right() && p.y < bottom(); }
  Rect grown(float by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
  friend bool operator==(const Rect&, const Rect&) = default;

  bool overlaps(const Rect& other) const {
    return x < other.right() && other.x < right() && y < other.bottom() && other.y < bottom();
  }
  /// The intersection; without width or height when they do not touch.
  Rect common(const Rect& other) const {
    const float left = std::max(x, other.x), top = std::max(y, other.y);
    return {left, top, std::max(0.f, std::min(right(), other.right()) - left),
            std::max(0.f, std::min(bottom(), other.bottom()) - top)};
  }
  /// The bounding rectangle of both; an empty one adds nothing.
  Rect joined(const Rect& other) const {
    if (empty()) return other;
    if (other.empty()) return *this;
    const float left = std::min(x, other.x), top = std::min(y, other.y);
    return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
  }
};

/// Sine and cosine together, within 4e-5 and several times as quick as the library's: enough for anything
/// drawn. Which quarter of the turn it is in is settled with bits, since branches on it would mostly be
/// guessed wrong.
inline void turnOf(float radians, float& sine, float& cosine) {
  const float quarters = radians * 0.636619772f;
  const int quarter = int(quarters + std::copysign(0.5f, quarters));
  const float rest = (quarters - float(quarter)) * 1.57079633f, square = rest * rest;
  const float s = rest * (1 + square * (-1 / 6.f + square * (1 / 120.f - square / 5040)));
  const float c = 1 + square * (-0.5f + square * (1 / 24.f - square / 720));
  const auto turn = uint32_t(quarter);
  uint32_t first = std::bit_cast<uint32_t>(s), second = std::bit_cast<uint32_t>(c);
  const uint32_t swapped = (first ^ second) & -(turn & 1);
  first ^= swapped ^ (turn & 2) << 30;
  second ^= swapped ^ ((turn + 1) & 2) << 30;
  sine = std::bit_cast<float>(first);
  cosine = std::bit_cast<float>(second);
}

/// x' = a x + c y + tx, y' = b x + d y + ty. `outer * inner` applies inner first.
struct Matrix {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  Point operator()(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  friend Matrix operator*(const Matrix& o, const Matrix& i) {
    return {o.a * i.a + o.c * i.b, o.b * i.a + o.d * i.b,          o.a * i.c + o.c * i.d,
            o.b * i.c + o.d * i.d, o.a * i.tx + o.c * i.ty + o.tx, o.b * i.tx + o.d * i.ty + o.ty};
  }
  float determinant() const { return a * d - b * c; }
  /// The inverse; all zero when there is none (something scaled to nothing).
  Matrix inverse() const {
    const float all = determinant();
    if (std::abs(all) < 1e-12f) return {0, 0, 0, 0, 0, 0};
    return {d / all, -b / all, -c / all, a / all, (c * ty - d * tx) / all, (b * tx - a * ty) / all};
  }
  /// The bounding box of a transformed rectangle.
  Rect around(const Rect& r) const {
    const Point p[4] = {(*this)({r.x, r.y}), (*this)({r.right(), r.y}), (*this)({r.right(), r.bottom()}),
                        (*this)({r.x, r.bottom()})};
    const auto [left, right] = std::minmax({p[0].x, p[1].x, p[2].x, p[3].x});
    const auto [top, bottom] = std::minmax({p[0].y, p[1].y, p[2].y, p[3].y});
    return {left, top, right - left, bottom - top};
  }
  bool upright() const { return b == 0 && c == 0; }
  /// How much larger things are drawn, as the mean of both directions.
  float scale() const { return std::sqrt(std::abs(determinant())); }
};

/// Colours are written as in the game's tables: 0xRRGGBB.
using Rgb = uint32_t;
constexpr Rgb kWhite = 0xFFFFFF;

}  // namespace quennary
