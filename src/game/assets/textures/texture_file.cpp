#include "game/assets/textures/texture_file.h"

#include <zlib.h>

#include <algorithm>
#include <string_view>

namespace quennary {
namespace {

constexpr std::string_view kMark("QTEX\1", 5);
constexpr size_t kHeader = 12;
constexpr size_t kMostStripBytes = 8 << 20;

size_t number(const std::string& bytes, size_t at, int count) {
  size_t value = 0;
  while (count-- > 0) value = value << 8 | uint8_t(bytes[at + size_t(count)]);
  return value;
}

/// Turns the differences of one plane back into values. `fromAbove` has a byte for each row: 0 for
/// differences from the left neighbour, else from the row above.
void restore(uint8_t* plane, const uint8_t* fromAbove, size_t width, size_t rows) {
  for (size_t y = 0; y < rows; ++y) {
    uint8_t* const row = plane + y * width;
    if (!fromAbove[y]) {
      uint8_t value = 0;
      for (size_t x = 0; x < width; ++x) row[x] = value = uint8_t(value + row[x]);
    } else if (y > 0) {
      const uint8_t* const above = row - width;
      for (size_t x = 0; x < width; ++x) row[x] = uint8_t(row[x] + above[x]);
    }
  }
}

}  // namespace

std::shared_ptr<const TextureFile> TextureFile::read(Bytes bytes) {
  if (!bytes || bytes->size() < kHeader || !bytes->starts_with(kMark)) return nullptr;
  const auto file = std::make_shared<TextureFile>();
  file->scale_ = float(std::max<size_t>(number(*bytes, 5, 1), 1));
  file->rows_ = int(number(*bytes, 6, 2));
  file->width_ = int(number(*bytes, 8, 2));
  file->height_ = int(number(*bytes, 10, 2));
  const bool sensible =
      file->rows_ > 0 && file->width_ > 0 && file->height_ > 0 && file->width_ <= kLongestSide &&
      file->height_ <= kLongestSide &&
      size_t(std::min(file->rows_, file->height_)) * size_t(file->width_) * 4 <= kMostStripBytes;
  if (!sensible) return nullptr;

  const size_t strips = size_t((file->height_ + file->rows_ - 1) / file->rows_);
  size_t end = kHeader + strips * 4;
  if (end > bytes->size()) return nullptr;
  file->ends_.push_back(end);
  for (size_t i = 0; i < strips; ++i) file->ends_.push_back(end += number(*bytes, kHeader + i * 4, 4));
  if (end != bytes->size()) return nullptr;
  file->bytes_ = std::move(bytes);
  return file;
}

std::optional<Picture> TextureFile::decode(size_t strip) const {
  const size_t width = size_t(width_), rows = size_t(std::min(rows_, height_ - top(strip)));
  std::vector<uint8_t> unpacked(rows + width * rows * 4);
  uLongf length = uLongf(unpacked.size());
  const auto* from = reinterpret_cast<const Bytef*>(bytes_->data()) + ends_[strip];
  if (uncompress(unpacked.data(), &length, from, uLong(ends_[strip + 1] - ends_[strip])) != Z_OK ||
      length != unpacked.size())
    return std::nullopt;

  const size_t plane = width * rows;
  uint8_t* const red = &unpacked[rows];
  for (int i = 0; i < 4; ++i) restore(red + size_t(i) * plane, unpacked.data(), width, rows);
  const uint8_t *green = red + plane, *blue = green + plane, *alpha = blue + plane;
  Picture picture(width_, int(rows));
  uint8_t* to = picture.pixels.data();
  for (size_t i = 0; i < plane; ++i, to += 4) {
    to[0] = uint8_t(red[i] + green[i]);
    to[1] = green[i];
    to[2] = uint8_t(blue[i] + green[i]);
    to[3] = alpha[i];
  }
  return picture;
}

}  // namespace quennary
