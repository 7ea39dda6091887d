#include "content/tool/picture.h"

#include <png.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include <jpeglib.h>  // needs stdio

namespace quennary {

void Picture::draw(const Picture& other, int x, int y, float opacity) {
  const int left = std::max(0, -x), right = std::min(other.width_, width_ - x);
  for (int v = std::max(0, -y); v < std::min(other.height_, height_ - y); ++v)
    for (int u = left; u < right; ++u) {
      const Pixel above = other.at(u, v) * opacity;
      Pixel& below = at(x + u, y + v);
      below = above + below * (1 - above.a);
    }
}

void Picture::shine(int x, int y, Pixel light) {
  if (!holds(x, y)) return;
  const auto screen = [](float below, float added) { return 1 - (1 - below) * (1 - std::min(1.f, added)); };
  Pixel& pixel = at(x, y);
  pixel.r = screen(pixel.r, light.r);
  pixel.g = screen(pixel.g, light.g);
  pixel.b = screen(pixel.b, light.b);
}

Picture Picture::scaled(int width, int height) const {
  Picture small(width, height);
  const float stepX = float(width_) / width, stepY = float(height_) / height;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const float left = x * stepX, right = left + stepX, top = y * stepY, bottom = top + stepY;
      Pixel sum;
      float weight = 0;
      for (int v = int(top); v < std::min(height_, int(std::ceil(bottom))); ++v)
        for (int u = int(left); u < std::min(width_, int(std::ceil(right))); ++u) {
          const float share = (std::min(right, u + 1.f) - std::max(left, float(u))) *
                              (std::min(bottom, v + 1.f) - std::max(top, float(v)));
          sum = sum + at(u, v) * share;
          weight += share;
        }
      small.at(x, y) = sum * (1 / weight);
    }
  return small;
}

Picture Picture::cut(int x, int y, int width, int height) const {
  Picture part(width, height);
  for (int v = 0; v < height; ++v)
    for (int u = 0; u < width; ++u)
      if (holds(x + u, y + v)) part.at(u, v) = at(x + u, y + v);
  return part;
}

Bitmap toBitmap(const Picture& picture, bool dither) {
  Bitmap bitmap(picture.width(), picture.height());
  for (int y = 0; y < picture.height(); ++y) {
    uint8_t* out = bitmap.row(y);
    for (int x = 0; x < picture.width(); ++x, out += 4) {
      const Pixel& pixel = picture.at(x, y);
      float noise = 0;
      if (dither) {
        uint32_t hash = uint32_t(x) * 0x9E3779B1u ^ uint32_t(y) * 0x85EBCA77u;
        hash = (hash ^ hash >> 15) * 0x846ca68bu;
        hash ^= hash >> 16;
        noise = (float(hash & 0xFFFF) + float(hash >> 16)) / 65536 - 1;
      }
      const float channels[4] = {pixel.r, pixel.g, pixel.b, pixel.a};
      for (int i = 0; i < 4; ++i) {
        const float value = std::clamp(channels[i], 0.f, 1.f) * 255;
        out[i] = uint8_t(std::clamp(value + 0.5f + (i < 3 && value > 0.5f ? noise * 0.5f : 0), 0.f, 255.f));
      }
    }
  }
  return bitmap;
}

std::string writePng(const Bitmap& bitmap) {
  std::vector<uint8_t> straight(bitmap.bytes.size());
  for (size_t i = 0; i < straight.size(); i += 4) {
    const uint8_t* from = &bitmap.bytes[i];
    const int alpha = std::max({from[0], from[1], from[2], from[3]});
    for (int k = 0; k < 3; ++k) straight[i + k] = alpha ? uint8_t((from[k] * 255 + alpha / 2) / alpha) : 0;
    straight[i + 3] = uint8_t(alpha);
  }
  std::string file;
  png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
  png_infop info = png_create_info_struct(png);
  png_set_write_fn(
      png, &file,
      [](png_structp writer, png_bytep bytes, png_size_t size) {
        static_cast<std::string*>(png_get_io_ptr(writer))->append(reinterpret_cast<const char*>(bytes), size);
      },
      nullptr);
  png_set_IHDR(png, info, png_uint_32(bitmap.width), png_uint_32(bitmap.height), 8, PNG_COLOR_TYPE_RGBA,
               PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
  png_set_compression_level(png, 7);
  png_write_info(png, info);
  for (int y = 0; y < bitmap.height; ++y) png_write_row(png, &straight[size_t(y) * bitmap.width * 4]);
  png_write_end(png, info);
  png_destroy_write_struct(&png, &info);
  return file;
}

std::string writeJpeg(const Bitmap& bitmap, int quality) {
  jpeg_compress_struct file{};
  jpeg_error_mgr errors{};
  file.err = jpeg_std_error(&errors);
  jpeg_create_compress(&file);
  unsigned char* bytes = nullptr;
  unsigned long size = 0;
  jpeg_mem_dest(&file, &bytes, &size);
  file.image_width = JDIMENSION(bitmap.width);
  file.image_height = JDIMENSION(bitmap.height);
  file.input_components = 4;
  file.in_color_space = JCS_EXT_RGBX;
  jpeg_set_defaults(&file);
  jpeg_set_quality(&file, quality, TRUE);
  // Small lights lose their colour when it is kept for every second pixel only.
  file.comp_info[0].h_samp_factor = file.comp_info[0].v_samp_factor = 1;
  jpeg_simple_progression(&file);
  jpeg_start_compress(&file, TRUE);
  while (file.next_scanline < file.image_height) {
    JSAMPROW row = const_cast<JSAMPROW>(bitmap.row(int(file.next_scanline)));
    jpeg_write_scanlines(&file, &row, 1);
  }
  jpeg_finish_compress(&file);
  jpeg_destroy_compress(&file);
  std::string text(reinterpret_cast<char*>(bytes), size);
  std::free(bytes);
  return text;
}

}  // namespace quennary
