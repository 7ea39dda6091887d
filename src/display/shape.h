#pragma once

#include <vector>

#include "display/display_object.h"

namespace quennary {

struct Tone {
  Rgb color = kWhite;
  float alpha = 1;
};

/// What becomes of the corners of a rectangle, from the top left one clockwise.
struct Corners {
  float sizes[4] = {};
  bool rounded = true;
  static Corners round(float size) { return {{size, size, size, size}, true}; }
  static Corners cut(float size) { return cut(size, size, size, size); }
  static Corners cut(float topLeft, float topRight, float bottomRight, float bottomLeft) {
    return {{topLeft, topRight, bottomRight, bottomLeft}, false};
  }
};

/// Shapes drawn from numbers, with smooth edges at every scale: panels, bars, lines, rings, cool-down clocks.
/// Set the style first, then add figures:
/// `make<Shape>()->fill(0x13202F, 0.94f).outline(1, 0x4A6A8C).rect({0, 0, 300, 80}, Corners::cut(18, 0, 18,
/// 0));`
///
/// Angles are radians, clockwise from the right. To change a shape, clear() it and draw it again: that
/// allocates nothing, so bars and clocks may do it each frame.
class Shape : public DisplayObject {
 public:
  // The style of the figures that follow; at first white, without outline.
  Shape& fill(Rgb color, float alpha = 1) { return fillDown({color, alpha}, {color, alpha}); }
  /// From one colour to the other over the height, or the width, of each figure.
  Shape& fillDown(Tone top, Tone bottom);
  Shape& fillAcross(Tone left, Tone right);
  Shape& noFill();
  /// Lies inside the edge of what is filled or closed, and is the width of lines and arcs.
  Shape& outline(float width, Rgb color = kWhite, float alpha = 1);
  Shape& noOutline() { return outline(0); }

  Shape& rect(const Rect& area, const Corners& corners = {});
  Shape& polygon(const std::vector<Point>& corners);
  Shape& circle(Point centre, float radius) { return ellipse(centre, {radius, radius}); }
  Shape& ellipse(Point centre, Point radii);
  /// A slice of a circle.
  Shape& sector(Point centre, float radius, float from, float to);
  /// What a clock's hand has still to pass of a rectangle, from the top on: 1 is all of it.
  Shape& clock(const Rect& area, float part);
  Shape& line(Point from, Point to);
  Shape& lines(const std::vector<Point>& points);
  Shape& arc(Point centre, float radius, float from, float to);

  Shape& clear();

  Rect localBounds() const override { return bounds_; }
  bool covers(Point local) const override;
  std::string_view kind() const override { return "shape"; }
  void draw(Renderer& renderer, const Look& parent) override;

 private:
  friend class ShapeMesh;
  struct Paint {
    Tone first, last;
    bool across = false, none = false;
  };
  /// A corner, or a stretch of an ellipse where the radii are not 0.
  struct Node {
    Point place, radii;
    float from = 0, to = 0;
  };
  struct Figure {
    size_t first, count;  // of the nodes
    bool closed, fan;     // fan: all of it can be seen from the first node
    Paint fill;
    Tone line;
    float width;
  };
  Shape& finish(size_t first, bool closed, bool fan = false);

  Paint fill_;
  Tone line_;
  float width_ = 0;
  std::vector<Node> nodes_;
  std::vector<Figure> figures_;
  Rect bounds_;

  // As last drawn, in pixels from the object's place; good as long as nothing but the place changes.
  std::vector<Vertex> drawn_;
  Look drawnLook_;
  bool fresh_ = false;
};

}  // namespace quennary
