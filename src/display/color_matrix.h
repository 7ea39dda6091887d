#pragma once

#include "display/geometry.h"

namespace quennary {

/// A colour filter: each of red, green, blue and alpha is a weighted sum of the input's. Four rows of five,
/// the last a constant (1 is full). Colours are not premultiplied.
struct ColorMatrix {
  float rows[4][5] = {{1, 0, 0, 0, 0}, {0, 1, 0, 0, 0}, {0, 0, 1, 0, 0}, {0, 0, 0, 1, 0}};
  friend bool operator==(const ColorMatrix&, const ColorMatrix&) = default;
  friend ColorMatrix operator*(const ColorMatrix& outer, const ColorMatrix& inner);

  static ColorMatrix brightness(float added);
  static ColorMatrix saturation(float amount);  ///< 0 as drawn, -1 grey
  static ColorMatrix tint(Rgb color, float strength);
  static ColorMatrix inverted();
};

}  // namespace quennary
