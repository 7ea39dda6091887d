#pragma once

#include <vector>

#include "content/tool/vector.h"

namespace quennary {

/// What lies between two corners; nothing as it begins.
struct Extent {
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};

  void add(const Extent& other) {
    low = {std::min(low.x, other.low.x), std::min(low.y, other.low.y)};
    high = {std::max(high.x, other.high.x), std::max(high.y, other.high.y)};
  }
  void add(Vec2 place) { add({place, place}); }
};

/// Rounds the corners of an outline by cutting them, again and again. Open ends stay.
std::vector<Vec2> rounded(std::vector<Vec2> points, int times, bool closed);

/// A closed outline that is asked for many points: how far inside a point lies, below 0 outside.
class Outline {
 public:
  explicit Outline(std::vector<Vec2> points);
  float depth(Vec2 point) const;
  const Extent& box() const { return box_; }

 private:
  struct Edge {
    Vec2 from, along;
    float inverse;  ///< 1 / squared length
  };
  std::vector<Edge> edges_;
  Extent box_;
};

}  // namespace quennary
