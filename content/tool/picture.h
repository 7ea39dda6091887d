#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace quennary {

/// Colour as the screen shows it (sRGB), already multiplied by alpha: what the renderer blends with one and
/// one minus source alpha. Colour without alpha is light that is added.
struct Pixel {
  float r = 0, g = 0, b = 0, a = 0;
};
inline Pixel operator*(Pixel p, float k) { return {p.r * k, p.g * k, p.b * k, p.a * k}; }
inline Pixel operator+(Pixel p, Pixel q) { return {p.r + q.r, p.g + q.g, p.b + q.b, p.a + q.a}; }

/// A picture with eight bits a channel, still multiplied by alpha. Bytes in the order red, green, blue,
/// alpha.
struct Bitmap {
  Bitmap() = default;
  Bitmap(int width, int height) : width(width), height(height), bytes(size_t(width) * height * 4) {}

  uint8_t* row(int y) { return &bytes[size_t(y) * width * 4]; }
  const uint8_t* row(int y) const { return &bytes[size_t(y) * width * 4]; }

  int width = 0, height = 0;
  std::vector<uint8_t> bytes;
};

/// The canvas of everything that is drawn: floating point, so that light can be added and halves kept.
class Picture {
 public:
  Picture() = default;
  Picture(int width, int height, Pixel fill = {})
      : width_(width), height_(height), pixels_(size_t(width) * height, fill) {}

  int width() const { return width_; }
  int height() const { return height_; }
  bool holds(int x, int y) const { return x >= 0 && y >= 0 && x < width_ && y < height_; }
  Pixel& at(int x, int y) { return pixels_[size_t(y) * width_ + x]; }
  const Pixel& at(int x, int y) const { return pixels_[size_t(y) * width_ + x]; }
  std::vector<Pixel>& pixels() { return pixels_; }
  const std::vector<Pixel>& pixels() const { return pixels_; }

  /// Lays another picture over this one, its top left corner at x, y.
  void draw(const Picture& other, int x, int y, float opacity = 1);
  /// Adds light without covering anything; bright places saturate softly.
  void shine(int x, int y, Pixel light);
  /// Every pixel becomes the average of what it covers; for shrinking.
  Picture scaled(int width, int height) const;
  Picture cut(int x, int y, int width, int height) const;

 private:
  int width_ = 0, height_ = 0;
  std::vector<Pixel> pixels_;
};

/// Eight bits a channel. Dithering keeps soft gradients (skies) free of bands.
Bitmap toBitmap(const Picture& picture, bool dither = false);

/// A PNG file for pictures that the game loads one by one. These files can't hold light without alpha, so a
/// halo becomes a thin layer of its own colour.
std::string writePng(const Bitmap& bitmap);
/// A JPEG file, a fifth as large, for pictures that cover what lies behind them.
std::string writeJpeg(const Bitmap& bitmap, int quality = 85);

}  // namespace quennary
