#pragma once

#include <vector>

#include "display/texture.h"

namespace quennary {

/// Draws into a picture in the program's own memory, for the few that are made once at run time and kept as a
/// texture: aim fans, patterns cut to a shape. Edges are smooth. All places are in pixels.
class PictureBrush {
 public:
  /// The picture must outlive the brush.
  explicit PictureBrush(Picture& picture) : picture_(picture) {}

  /// A colour at a part of the way, 0 to 1. One that lies before the one it follows moves up to it.
  struct Stop {
    float at;
    Rgb color;
    float alpha = 1;
  };
  enum class Mix {
    over,     ///< as paint
    overlay,  ///< darkens what is dark and lightens what is light, like a coloured glass
    add,
    replace,
  };

  /// From the centre outwards; beyond the radius the last colour goes on.
  PictureBrush& radial(Point centre, float radius, std::vector<Stop> stops, Mix mix = Mix::over);
  /// From one place to another; before and beyond them the first and the last colour go on.
  PictureBrush& linear(Point from, Point to, std::vector<Stop> stops, Mix mix = Mix::over);
  /// Another picture, moved, turned or scaled.
  PictureBrush& draw(const Picture& source, const Matrix& place = {}, float alpha = 1, Mix mix = Mix::over);
  /// Another picture again and again, from the top left corner on.
  PictureBrush& tile(const Picture& pattern);

  /// Keeps of each pixel as much as the other picture covers there; nothing where it does not reach.
  PictureBrush& keepWhere(const Picture& mask);
  /// Keeps what lies within an ellipse, turned clockwise about its centre.
  PictureBrush& keepEllipse(Point centre, Point radii, float turn = 0);
  /// Keeps what lies between two directions from a place.
  PictureBrush& keepSector(Point centre, float from, float to);

 private:
  struct Color {
    float red, green, blue, alpha;  // multiplied by alpha, 0 to 1
  };
  class Ramp;
  template <class Get>
  void each(Mix mix, Get&& color);
  template <class Get>
  void keep(Get&& part);

  Picture& picture_;
};

}  // namespace quennary
