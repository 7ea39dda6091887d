#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "content/tool/vector.h"

namespace quennary {

struct Box {
  float x = 0, y = 0, width = 0, height = 0;
  float right() const { return x + width; }
  float bottom() const { return y + height; }
  Vec2 centre() const { return {x + width / 2, y + height / 2}; }
  Box inset(float by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
};

/// An area told by its distance function: how far a place lies inside (above 0) or outside (below 0). Drawing
/// from distances keeps edges sharp at every scale, and gives lines, glows and shadows for free.
class Shape {
 public:
  using Distance = std::function<float(Vec2)>;
  Shape(Distance distance, Box around) : distance_(std::move(distance)), around_(around) {}

  float operator()(Vec2 place) const { return distance_(place); }
  const Box& around() const { return around_; }  ///< holds all places that lie inside

  Shape without(Shape other) const;
  Shape with(Shape other) const;
  Shape grown(float by) const;        ///< rounds outer corners
  Shape outlined(float width) const;  ///< a line of this width inside the edge
  Shape moved(Vec2 by) const;
  Shape turned(float degrees, Vec2 about) const;

 private:
  Distance distance_;
  Box around_;
};

/// Corners of a panel, cut off at 45 degrees by these lengths: top left, top right, bottom right, bottom
/// left.
struct Corners {
  float topLeft = 0, topRight = 0, bottomRight = 0, bottomLeft = 0;
};

/// Loops of points; where loops overlap, every second one is a hole.
Shape polygon(std::vector<std::vector<Vec2>> loops);
Shape cutBox(Box box, Corners corners);
Shape roundBox(Box box, float radius);
Shape oval(Box box);
Shape disc(Vec2 centre, float radius);
/// Regular, with the first corner turned this far from straight up; `inner` below 1 makes it a star.
Shape gon(Vec2 centre, float radius, int corners, float degrees = 0, float inner = 1);
/// A line with round ends through all points.
Shape stroke(std::vector<Vec2> points, float width);
/// Part of a ring, in degrees clockwise from straight up.
Shape arc(Vec2 centre, float radius, float width, float from, float to);

}  // namespace quennary
