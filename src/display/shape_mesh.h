#pragma once

#include "display/shape.h"

namespace quennary {

/// Turns the figures of shapes into quads. Along every edge lies a seam one pixel wide in which the figure
/// fades out: that is what makes it smooth, and why it has to be made for the scale it is seen at. One such
/// object serves all shapes, so that its lists need no new memory.
class ShapeMesh {
 public:
  /// Writes the quads of a shape, seen with this look, relative to where its origin is seen.
  void build(const Shape& shape, const Look& look, std::vector<Vertex>& quads);

  /// The corners of a figure; arcs in steps that look round where a unit is `scale` pixels.
  static void flatten(const Shape& shape, const Shape::Figure& figure, float scale,
                      std::vector<Point>& corners);

 private:
  /// A cut through a line: how far one goes for one pixel to either side.
  struct Section {
    Point place, out, in;
    float cover;
  };

  bool see(const Shape::Figure& figure);
  void fill(const Shape::Figure& figure);
  void clipEars(bool clockwise);
  void outline(const Shape::Figure& figure);
  void addSections(Point place, Point before, Point after);
  void strip(bool closed, float from, float fromCover, float to, float toCover, const Tone& tone);

  uint32_t shade(const Tone& tone, float cover) const;
  uint32_t shade(const Shape::Paint& paint, Point local, float cover) const;
  struct Ink {
    Point place;
    uint32_t color;
  };
  void put(Ink a, Ink b, Ink c, Ink d);

  Look look_;
  std::vector<Vertex>* quads_ = nullptr;
  std::vector<Point> local_, seen_;  // the corners of the figure, in its units and in pixels
  Rect area_;
  std::vector<Ink> inner_;
  std::vector<uint32_t> order_;
  std::vector<Section> sections_;
};

}  // namespace quennary
