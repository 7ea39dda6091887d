#pragma once

#include <vector>

#include "display/texture.h"

namespace quennary {

/// Draws into a picture in the program's own memory, for the few that are made once at run time and kept as a
/// texture, like lights and skies. All places are in pixels.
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
    over,  ///< as paint
    add,   ///< as light
  };

  /// From the centre outwards; beyond the radius the last colour goes on.
  PictureBrush& radial(Point centre, float radius, std::vector<Stop> stops, Mix mix = Mix::over);
  /// From one place to another; before and beyond them the first and the last colour go on.
  PictureBrush& linear(Point from, Point to, std::vector<Stop> stops, Mix mix = Mix::over);

 private:
  struct Color {
    float red, green, blue, alpha;  // multiplied by alpha, 0 to 1
  };
  class Ramp;
  template <class Get>
  void each(Mix mix, Get&& color);

  Picture& picture_;
};

}  // namespace quennary
