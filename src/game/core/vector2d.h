#pragma once

#include <cmath>

#include "display/geometry.h"

namespace quennary {

/// A place or a direction in the world, which is too wide for the numbers that drawing uses.
struct Vector2D {
  double x = 0, y = 0;

  friend Vector2D operator+(Vector2D a, Vector2D b) { return {a.x + b.x, a.y + b.y}; }
  friend Vector2D operator-(Vector2D a, Vector2D b) { return {a.x - b.x, a.y - b.y}; }
  friend Vector2D operator*(Vector2D a, double factor) { return {a.x * factor, a.y * factor}; }
  friend bool operator==(const Vector2D&, const Vector2D&) = default;
  Vector2D& operator+=(Vector2D other) { return *this = *this + other; }
  Vector2D& operator-=(Vector2D other) { return *this = *this - other; }
  Vector2D& operator*=(double factor) { return *this = *this * factor; }

  double lengthSq() const { return x * x + y * y; }
  double length() const { return std::sqrt(lengthSq()); }
  double distanceTo(Vector2D other) const { return (*this - other).length(); }
  double dotOf(Vector2D other) const { return x * other.x + y * other.y; }
  /// Above 0 when the other one lies towards growing angles.
  double crossOf(Vector2D other) const { return x * other.y - y * other.x; }
  /// In radians.
  double toRotation() const { return std::atan2(y, x); }
  /// The direction from the other place to this one. Fractions are left out, so that two ships in one place
  /// don't turn about.
  double angleTo(Vector2D other) const {
    return std::atan2(std::trunc(y - other.y), std::trunc(x - other.x));
  }

  /// Of length 1; (0, 0) stays what it is.
  Vector2D getNormalized() const {
    const double all = length();
    return all == 0 ? *this : Vector2D{x / all, y / all};
  }
  Vector2D rotateBy(double radians) const {
    const double sine = std::sin(radians), cosine = std::cos(radians);
    return {x * cosine - y * sine, x * sine + y * cosine};
  }
  /// (0, 0) for a divisor of 0.
  Vector2D dividedBy(double divisor) const {
    return divisor == 0 ? Vector2D{} : Vector2D{x / divisor, y / divisor};
  }
  Vector2D getReverse() const { return {-x, -y}; }

  /// -1 when the other one lies towards falling angles, else 1.
  int sign(Vector2D other) const { return crossOf(other) < 0 ? -1 : 1; }

  void rotate(double radians) { *this = rotateBy(radians); }
  /// Shortens it to that length.
  void truncate(double longest) {
    if (lengthSq() > longest * longest) *this = getNormalized() * longest;
  }

  Point toPoint() const { return {float(x), float(y)}; }
  static Vector2D rotToHeading(double radians) { return {std::cos(radians), std::sin(radians)}; }

  // No caller in the game.
  double distanceSqTo(Vector2D other) const { return (*this - other).lengthSq(); }
  /// A quarter turn further.
  Vector2D getPerp() const { return {-y, x}; }
  /// Whether somebody at `first` who looks along `facing`, of length 1, sees `second` in a field of so many
  /// radians.
  static bool is2ndInFOVof1st(Vector2D first, Vector2D facing, double field, Vector2D second) {
    return (second - first).getNormalized().dotOf(facing) >= std::cos(field / 2);
  }
  /// The edges count as inside.
  bool isInsideRect(const Rect& rect) const {
    return x >= rect.x && x <= rect.right() && y >= rect.y && y <= rect.bottom();
  }
  bool isParallelTo(Vector2D other) const {
    return getNormalized() == other.getNormalized() || getNormalized() == other.getNormalized().getReverse();
  }
  void normalize() { *this = getNormalized(); }
  static Vector2D pointToVector(Point point) { return {point.x, point.y}; }
  Vector2D projectionOn(Vector2D other) const { return (other * dotOf(other)).dividedBy(other.lengthSq()); }
  /// Bounces it off a wall with that normal of length 1.
  void reflect(Vector2D normal) { *this -= normal * (2 * dotOf(normal)); }
};

}  // namespace quennary
