#pragma once

#include <vector>

#include "display/geometry.h"

namespace quennary {

/// A smooth curve through points, walked at an even pace whatever their distances. One that ends where it
/// began is smooth there too.
class MotionPath {
 public:
  /// Where it begins is told later, when the walk does.
  explicit MotionPath(std::vector<Point> through);
  void begin(Point start);
  /// 0 where it begins, 1 at its end; beyond both it goes on straight.
  Point at(double part) const;

 private:
  struct Leg {
    Point a, b, c, d;  // ((a t + b) t + c) t + d
    Point operator()(float t) const { return ((a * t + b) * t + c) * t + d; }
  };
  std::vector<Point> points_;
  std::vector<Leg> legs_;
  std::vector<float> lengths_;  // from the start to the end of each step, several to a leg
};

}  // namespace quennary
