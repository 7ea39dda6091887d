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
    const float x = std::fabs(d.x), y = std::fabs(d.y), z = std::fabs(d.z);
    int face;
    float u, v, reach;
    if (x >= y && x >= z) {
      face = d.x > 0 ? 0 : 1, reach = x, u = d.y, v = d.z;
    } else if (y >= z) {
      face = d.y > 0 ? 2 : 3, reach = y, u = d.x, v = d.z;
    } else {
      face = d.z > 0 ? 4 : 5, reach = z, u = d.x, v = d.y;
    }
    const float k = Side / (2 * std::max(reach, 1e-6f));
    u = std::clamp(u * k + Side / 2 - 0.5f, 0.f, Side - 1.001f);
    v = std::clamp(v * k + Side / 2 - 0.5f, 0.f, Side - 1.001f);
    const int column = int(u), row = int(v);
    const T* p = &values_[(size_t(face) * Side + row) * Side + column];
    u -= float(column);
    v -= float(row);
    return (p[0] * (1 - u) + p[1] * u) * (1 - v) + (p[Side] * (1 - u) + p[Side + 1] * u) * v;
  }

 private:
  std::vector<T> values_;
};

}  // namespace quennary
