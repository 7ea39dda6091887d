#include "content/tool/texture_file.h"

#include <zlib.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace quennary {
namespace {

constexpr char kMagic[] = {'Q', 'T', 'E', 'X', 1};
constexpr int kStrip = 64;
constexpr size_t kHeader = 12;

void put(std::string& file, uint32_t value, int bytes) {
  for (int i = 0; i < bytes; ++i) file += char(value >> (8 * i));
}
uint32_t get(std::string_view file, size_t at, int bytes) {
  uint32_t value = 0;
  for (int i = 0; i < bytes; ++i) value |= uint32_t(uint8_t(file[at + size_t(i)])) << (8 * i);
  return value;
}

/// Red and blue as their difference from green, which they mostly follow.
std::vector<uint8_t> decorrelated(const uint8_t* row, int width) {
  std::vector<uint8_t> out(row, row + width * 4);
  for (int x = 0; x < width * 4; x += 4) {
    out[x] = uint8_t(out[x] - out[x + 1]);
    out[x + 2] = uint8_t(out[x + 2] - out[x + 1]);
  }
  return out;
}

int cost(const std::vector<uint8_t>& differences) {
  int sum = 0;
  for (const uint8_t value : differences) sum += std::abs(int8_t(value));
  return sum;
}

/// One byte for each row (0: differences from the left neighbour, 1: from above), then the four channels one
/// after another: zlib finds more in planes than in pixels.
std::vector<uint8_t> filtered(const Bitmap& bitmap, int from, int rows) {
  const int width = bitmap.width;
  const size_t plane = size_t(rows) * width;
  std::vector<uint8_t> out(rows + plane * 4);
  std::vector<uint8_t> above(size_t(width) * 4), left(above.size()), up(above.size());
  for (int y = 0; y < rows; ++y) {
    const std::vector<uint8_t> row = decorrelated(bitmap.row(from + y), width);
    for (size_t i = 0; i < row.size(); ++i) {
      left[i] = uint8_t(row[i] - (i < 4 ? 0 : row[i - 4]));
      up[i] = uint8_t(row[i] - above[i]);
    }
    out[y] = cost(up) < cost(left);
    const std::vector<uint8_t>& best = out[y] ? up : left;
    for (size_t i = 0; i < best.size(); ++i)
      out[rows + (i & 3) * plane + size_t(y) * width + i / 4] = best[i];
    above = row;
  }
  return out;
}

void restore(const std::vector<uint8_t>& strip, Bitmap& bitmap, int from, int rows) {
  const int bytes = bitmap.width * 4;
  const size_t plane = size_t(rows) * bitmap.width;
  for (int y = 0; y < rows; ++y) {
    uint8_t* row = bitmap.row(from + y);
    for (int i = 0; i < bytes; ++i) row[i] = strip[rows + (i & 3) * plane + size_t(y) * bitmap.width + i / 4];
    if (strip[y] == 0) {
      for (int i = 4; i < bytes; ++i) row[i] = uint8_t(row[i] + row[i - 4]);
    } else if (y > 0) {
      for (int i = 0; i < bytes; ++i) row[i] = uint8_t(row[i] + row[i - bytes]);
    }
  }
  for (int i = 0; i < rows * bytes; i += 4) {
    uint8_t* pixel = bitmap.row(from) + i;
    pixel[0] = uint8_t(pixel[0] + pixel[1]);
    pixel[2] = uint8_t(pixel[2] + pixel[1]);
  }
}

// For values that are differences this strategy packs better at level 6 than the usual one at 9, five times
// as quickly.
std::vector<uint8_t> packed(const std::vector<uint8_t>& strip) {
  z_stream stream{};
  if (deflateInit2(&stream, 6, Z_DEFLATED, 15, 9, Z_FILTERED) != Z_OK) throw std::bad_alloc();
  std::vector<uint8_t> bytes(deflateBound(&stream, uLong(strip.size())));
  stream.next_in = const_cast<Bytef*>(strip.data());
  stream.avail_in = uInt(strip.size());
  stream.next_out = bytes.data();
  stream.avail_out = uInt(bytes.size());
  deflate(&stream, Z_FINISH);
  bytes.resize(stream.total_out);
  deflateEnd(&stream);
  return bytes;
}

}  // namespace

std::string writeTexture(const Bitmap& bitmap, int scale) {
  std::string file(kMagic, sizeof kMagic), strips;
  put(file, uint32_t(scale), 1);
  put(file, kStrip, 2);
  put(file, uint32_t(bitmap.width), 2);
  put(file, uint32_t(bitmap.height), 2);
  for (int y = 0; y < bitmap.height; y += kStrip) {
    const std::vector<uint8_t> strip = packed(filtered(bitmap, y, std::min(kStrip, bitmap.height - y)));
    put(file, uint32_t(strip.size()), 4);
    strips.append(strip.begin(), strip.end());
  }
  return file + strips;
}

Bitmap readTexture(std::string_view file, int* scale) {
  const std::runtime_error damaged("not a texture, or a damaged one");
  if (file.size() < kHeader || file.substr(0, sizeof kMagic) != std::string_view(kMagic, sizeof kMagic))
    throw damaged;
  if (scale) *scale = int(get(file, 5, 1));
  const int height = int(get(file, 10, 2)), rows = int(get(file, 6, 2));
  if (!rows) throw damaged;
  Bitmap bitmap(int(get(file, 8, 2)), height);
  const size_t count = size_t((height + rows - 1) / rows);
  size_t at = kHeader + count * 4;
  if (at > file.size()) throw damaged;
  for (size_t i = 0; i < count; ++i) {
    const size_t size = get(file, kHeader + i * 4, 4);
    const int from = int(i) * rows, here = std::min(rows, height - from);
    std::vector<uint8_t> strip(size_t(here) * (size_t(bitmap.width) * 4 + 1));
    uLongf length = strip.size();
    if (size > file.size() - at ||
        uncompress(strip.data(), &length, reinterpret_cast<const Bytef*>(file.data() + at), size) != Z_OK ||
        length != strip.size())
      throw damaged;
    restore(strip, bitmap, from, here);
    at += size;
  }
  return bitmap;
}

}  // namespace quennary
