#pragma once

#include <vector>

#include "content/tool/vector.h"

namespace quennary {

/// Rounds the corners of an outline by cutting them, again and again. Open ends stay.
std::vector<Vec2> rounded(std::vector<Vec2> points, int times, bool closed);

/// A closed outline that is asked for many points: how far inside a point lies, below 0 outside.
class Outline {
 public:
  explicit Outline(std::vector<Vec2> points);
  float depth(Vec2 point) const;
  Vec2 low() const { return low_; }
  Vec2 high() const { return high_; }

 private:
  struct Edge {
    Vec2 from, along;
    float inverse;  ///< 1 / squared length
  };
  std::vector<Edge> edges_;
  Vec2 low_{1e9f, 1e9f}, high_{-1e9f, -1e9f};
};

}  // namespace quennary
