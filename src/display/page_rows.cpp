#include <algorithm>
#include <utility>

#include "display/texture.h"

namespace quennary {
namespace {

constexpr PageRows::Hue kGrey{85, 85};  // shares of 255 in all; the rest is green
constexpr float kSpread = 1 / 16.f;

/// Each pixel the mean of four. `parts` are the bytes of one.
std::vector<uint8_t> halved(const std::vector<uint8_t>& pixels, int width, int height, size_t parts) {
  const size_t across = size_t(width / 2), down = size_t(height / 2), row = size_t(width) * parts;
  std::vector<uint8_t> half(across * down * parts);
  uint8_t* to = half.data();
  for (size_t y = 0; y < down; ++y) {
    const uint8_t *upper = &pixels[2 * y * row], *lower = upper + row;
    for (size_t x = 0; x < across; ++x, upper += 2 * parts, lower += 2 * parts)
      for (size_t part = 0; part < parts; ++part)
        *to++ = uint8_t((upper[part] + upper[part + parts] + lower[part] + lower[part + parts] + 2) / 4);
  }
  return half;
}

/// The colour of a field of four pixels, times its brightness: so a bright field counts for more.
struct Field {
  float red = 0, blue = 0, all = 0;
  /// With a little of those on both sides.
  Field between(const Field& one, const Field& other) const {
    return {red + (one.red + other.red) * kSpread, blue + (one.blue + other.blue) * kSpread,
            all + (one.all + other.all) * kSpread};
  }
};

Field fieldOf(const uint8_t* a, const uint8_t* b, const uint8_t* c, const uint8_t* d) {
  const int red = a[0] + b[0] + c[0] + d[0], green = a[1] + b[1] + c[1] + d[1],
            blue = a[2] + b[2] + c[2] + d[2];
  const float all = float(red + green + blue);
  return {float(red) * all, float(blue) * all, all * all};
}

/// The fields of one row, with an empty one on each side.
void readFields(const Picture& picture, int row, std::vector<Field>& fields) {
  const uint8_t* const upper = picture.at(0, 2 * row);
  const uint8_t* const lower = picture.at(0, std::min(2 * row + 1, picture.height - 1));
  for (size_t i = 1; i + 1 < fields.size(); ++i) {
    const size_t left = 8 * (i - 1), right = std::min(left + 4, size_t(picture.width) * 4 - 4);
    fields[i] = fieldOf(upper + left, upper + right, lower + left, lower + right);
  }
}

/// Pixels are drawn with some of the hues around them. So fields that are dark or empty take on the hue of
/// bright neighbours: there it shows less.
std::vector<PageRows::Hue> huesOf(const Picture& picture) {
  const size_t across = size_t(subsampledSize(picture.width)), down = size_t(subsampledSize(picture.height));
  std::vector<PageRows::Hue> hues(across * down, kGrey);
  std::vector<Field> above(across + 2), here(across + 2), below(across + 2);
  readFields(picture, 0, here);
  for (size_t y = 0; y < down; ++y) {
    if (y + 1 < down)
      readFields(picture, int(y + 1), below);
    else
      std::ranges::fill(below, Field());
    for (size_t x = 0; x < across; ++x) {
      const Field field = here[x + 1].between(above[x + 1], below[x + 1]).between(here[x], here[x + 2]);
      if (field.all <= 0) continue;
      const float share = 255 / field.all;
      hues[y * across + x] = {uint8_t(field.red * share + 0.5f), uint8_t(field.blue * share + 0.5f)};
    }
    std::swap(above, here);
    std::swap(here, below);
  }
  return hues;
}

}  // namespace

PageRows::PageRows(Picture rows, PageFormat format) : width(rows.width), height(rows.height) {
  if (format.subsampled) {
    hues = huesOf(rows);
    pixels.resize(rows.pixels.size() / 2);
    const uint8_t* from = rows.pixels.data();
    for (size_t i = 0; i < pixels.size(); i += 2, from += 4) {
      pixels[i] = uint8_t((from[0] + from[1] + from[2] + 1) / 3);
      pixels[i + 1] = from[3];
    }
  } else {
    pixels = std::move(rows.pixels);
  }
  if (format.mipmap) half = halved(pixels, width, height, format.subsampled ? 2 : 4);
}

}  // namespace quennary
