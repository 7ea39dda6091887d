#include "display/color_matrix.h"

namespace quennary {

ColorMatrix operator*(const ColorMatrix& outer, const ColorMatrix& inner) {
  ColorMatrix product;
  for (int row = 0; row < 4; ++row)
    for (int column = 0; column < 5; ++column) {
      float sum = column == 4 ? outer.rows[row][4] : 0;
      for (int i = 0; i < 4; ++i) sum += outer.rows[row][i] * inner.rows[i][column];
      product.rows[row][column] = sum;
    }
  return product;
}

ColorMatrix ColorMatrix::brightness(float added) {
  ColorMatrix m;
  for (int i = 0; i < 3; ++i) m.rows[i][4] = added;
  return m;
}

ColorMatrix ColorMatrix::saturation(float amount) {
  const float kept = 1 + amount, weights[3] = {0.299f, 0.587f, 0.114f};
  ColorMatrix m;
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      m.rows[row][column] = weights[column] * (1 - kept) + (row == column ? kept : 0);
  return m;
}

ColorMatrix ColorMatrix::tint(Rgb color, float strength) {
  const float weights[3] = {0.299f, 0.587f, 0.114f};
  ColorMatrix m;
  for (int row = 0; row < 3; ++row) {
    const float part = float(color >> (16 - 8 * row) & 255) / 255;
    for (int column = 0; column < 3; ++column)
      m.rows[row][column] = strength * part * weights[column] + (row == column ? 1 - strength : 0);
  }
  return m;
}

ColorMatrix ColorMatrix::inverted() {
  ColorMatrix m;
  for (int i = 0; i < 3; ++i) m.rows[i][i] = -1, m.rows[i][4] = 1;
  return m;
}

}  // namespace quennary
