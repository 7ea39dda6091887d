/*
 * Stores values by direction: the largest component picks a side of the cube, the other two,
 * divided by it, the place there. towards() blends four cells, cell() takes one. directionOf() and
 * placeOf() must agree on the order of sides and axes, or a value would be read from another
 * direction than it was written for.
 */
#pragma once

#include <vector>

#include "content/tool/vector.h"

namespace quennary {

/// A value for every direction, on the six sides of a cube.
template <class T, int Side = 320>
class CubeMap {
 public:
  static constexpr int kRows = 6 * Side;
  CubeMap() : values_(size_t(kRows) * Side) {}

  static Vec3 directionOf(int row, int column) {
    const float u = (float(column) + 0.5f) * 2 / Side - 1, v = (float(row % Side) + 0.5f) * 2 / Side - 1;
    switch (row / Side) {
      case 0:
        return unit({1, u, v});
      case 1:
        return unit({-1, u, v});
      case 2:
        return unit({u, 1, v});
      case 3:
        return unit({u, -1, v});
      case 4:
        return unit({u, v, 1});
      default:
        return unit({u, v, -1});
    }
  }

  T& at(int row, int column) { return values_[size_t(row) * Side + column]; }
  const std::vector<T>& values() const { return values_; }

  /// The value towards a point, which need not have length 1.
  T towards(Vec3 d) const {
    const Place place = placeOf(d);
    // Cell centres lie at halves, hence the 0.5. The upper limit keeps column + 1 and row + 1 on
    // the same side, so nothing blends across an edge of the cube.
    const float left = std::clamp(place.u - 0.5f, 0.f, Side - 1.001f),
                up = std::clamp(place.v - 0.5f, 0.f, Side - 1.001f);
    const int column = int(left), row = int(up);
    const T* p = &values_[(size_t(place.face) * Side + row) * Side + column];
    const float u = left - float(column), v = up - float(row);
    return (p[0] * (1 - u) + p[1] * u) * (1 - v) + (p[Side] * (1 - u) + p[Side + 1] * u) * v;
  }
  /// The cell that a direction lies in.
  T& cell(Vec3 d) {
    const Place place = placeOf(d);
    // On the edge of a side u or v can be Side itself, one past the last cell.
    return at(place.face * Side + std::min(Side - 1, int(place.v)), std::min(Side - 1, int(place.u)));
  }
  const T& cell(Vec3 d) const { return const_cast<CubeMap*>(this)->cell(d); }

 private:
  struct Place {
    int face;
    float u, v;  ///< 0 to Side
  };
  static Place placeOf(Vec3 d) {
    const float x = std::fabs(d.x), y = std::fabs(d.y), z = std::fabs(d.z);
    const auto on = [](int face, float reach, float u, float v) {
      // Column 0 of 320 looks along u = -0.996875, and -0.996875 * 160 + 160 = 0.5 leads back to
      // its centre. The lower limit keeps a zero vector from dividing by 0.
      const float k = Side / (2 * std::max(reach, 1e-6f));
      return Place{face, u * k + Side / 2, v * k + Side / 2};
    };
    if (x >= y && x >= z) return on(d.x > 0 ? 0 : 1, x, d.y, d.z);
    if (y >= z) return on(d.y > 0 ? 2 : 3, y, d.x, d.z);
    return on(d.z > 0 ? 4 : 5, z, d.x, d.y);
  }

  std::vector<T> values_;
};

}  // namespace quennary
