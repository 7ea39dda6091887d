/*
 * Smooths outlines by cutting their corners and measures how deep points lie inside them. The
 * constructor turns the points into edges, and depth() goes through them all for each point.
 */
#include "content/tool/world/outline.h"

namespace quennary {

std::vector<Vec2> rounded(std::vector<Vec2> points, int times, bool closed) {
  for (; times > 0; --times) {
    std::vector<Vec2> cut;
    if (!closed) cut.push_back(points.front());
    for (size_t i = 0; i + (closed ? 0 : 1) < points.size(); ++i) {
      const Vec2 a = points[i], b = points[(i + 1) % points.size()];
      cut.push_back(a * 0.75f + b * 0.25f);
      cut.push_back(a * 0.25f + b * 0.75f);
    }
    if (!closed) cut.push_back(points.back());
    points = std::move(cut);
  }
  return points;
}

Outline::Outline(std::vector<Vec2> points) {
  for (size_t i = 0; i < points.size(); ++i) {
    const Vec2 from = points[i], along = points[(i + 1) % points.size()] - from;
    // The lower limit keeps the inverse finite when two corners coincide.
    edges_.push_back({from, along, 1 / std::max(1e-9f, dot(along, along))});
    box_.add(from);
  }
}

float Outline::depth(Vec2 point) const {
  float nearest = 1e18f;
  int crossings = 0;
  for (const Edge& edge : edges_) {
    const Vec2 to = point - edge.from;
    const Vec2 off = to - edge.along * unitRange(dot(to, edge.along) * edge.inverse);
    nearest = std::min(nearest, dot(off, off));
    // One end of the range is open, so a ray through a shared corner isn't counted twice, and
    // level edges never count.
    const bool spans = (to.y < 0) != (to.y < edge.along.y);
    // Counts edges on the +x side, without a division.
    crossings += spans && (to.x * edge.along.y < to.y * edge.along.x) == (edge.along.y > 0);
  }
  return crossings & 1 ? std::sqrt(nearest) : -std::sqrt(nearest);
}

}  // namespace quennary
