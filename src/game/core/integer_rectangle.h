#pragma once

#include <algorithm>
#include <cstdlib>
#include <optional>

namespace quennary {

/// What an object covers, or what the camera sees, in whole units of the world. Its edges belong to it, so
/// that one without width or height can still be seen.
struct IntegerRectangle {
  int x = 0, y = 0, width = 0, height = 0;

  IntegerRectangle() = default;
  IntegerRectangle(int x, int y, int width, int height)
      : x(x), y(y), width(std::abs(width)), height(std::abs(height)) {}
  friend bool operator==(const IntegerRectangle&, const IntegerRectangle&) = default;

  int right() const { return x + width; }
  int bottom() const { return y + height; }
  bool containsCoords(int px, int py) const { return x <= px && px <= right() && y <= py && py <= bottom(); }
  bool contains(const IntegerRectangle& other) const {
    return containsCoords(other.x, other.y) && containsCoords(other.right(), other.bottom());
  }
  bool intersects(const IntegerRectangle& other) const {
    return x <= other.right() && other.x <= right() && y <= other.bottom() && other.y <= bottom();
  }

  // No caller in the game.
  /// The part both cover, at least one unit wide and high unless one of them lies inside the other.
  std::optional<IntegerRectangle> intersection(const IntegerRectangle& other) const {
    if (contains(other)) return other;
    if (other.contains(*this)) return *this;
    if (!intersects(other)) return {};
    const int left = std::max(x, other.x), top = std::max(y, other.y);
    return IntegerRectangle(left, top, std::max(1, std::min(right(), other.right()) - left),
                            std::max(1, std::min(bottom(), other.bottom()) - top));
  }
};

}  // namespace quennary
