/*
 * Checks a packed texture as a whole once, and decodes its strips one at a time later. read()
 * refuses the file unless header, lengths and checksums agree to the last byte. The strips it
 * keeps are views into those bytes, which bytes_ holds alive. decode() still compares the picture
 * inside a strip with the size that the header gave.
 */
#include "game/assets/textures/texture_file.h"

#include <webp/decode.h>
#include <zlib.h>

#include <algorithm>

namespace quennary {
namespace {

constexpr std::string_view kMark("QTEX\2", 5);
constexpr size_t kHeader = 15, kStripHeader = 8;
// Counted unpacked: at the greatest width, 4096, a row takes 16384 bytes, so a strip may have 512
// rows.
constexpr size_t kMostStripBytes = 8 << 20;
constexpr int kWithLoss = 1;  // as a WebP file's format

size_t number(std::string_view bytes, size_t at, int count) {
  // The last byte is the highest: 0x34, 0x12 gives 0x1234. Callers make sure that the bytes are
  // there.
  size_t value = 0;
  while (count-- > 0) value = value << 8 | uint8_t(bytes[at + size_t(count)]);
  return value;
}

const uint8_t* bytesOf(std::string_view packed) { return reinterpret_cast<const uint8_t*>(packed.data()); }

std::optional<WebPBitstreamFeatures> featuresOf(std::string_view packed) {
  WebPBitstreamFeatures features;
  if (WebPGetFeatures(bytesOf(packed), packed.size(), &features) != VP8_STATUS_OK) return std::nullopt;
  return features;
}

}  // namespace

std::shared_ptr<const TextureFile> TextureFile::read(Bytes bytes) {
  if (!bytes || bytes->size() < kHeader || !bytes->starts_with(kMark)) return nullptr;
  const auto file = std::make_shared<TextureFile>();
  file->scale_ = float(std::max<size_t>(number(*bytes, 5, 1), 1));
  // At least 1, as subsampled() divides by it.
  file->shrunk_ = int(std::max<size_t>(number(*bytes, 6, 1), 1));
  file->rows_ = int(number(*bytes, 7, 2));
  file->width_ = int(number(*bytes, 9, 2));
  file->height_ = int(number(*bytes, 11, 2));
  file->pageRows_ = int(number(*bytes, 13, 2));
  // A page has to end where a strip does, unless it holds the whole height: strips of 256 rows go
  // with pages of 1024, but not of 1000.
  const bool sensible =
      file->rows_ > 0 && file->width_ > 0 && file->height_ > 0 && file->width_ <= kLongestSide &&
      file->height_ <= kLongestSide && file->pageRows_ > 0 &&
      (file->pageRows_ >= file->height_ || file->pageRows_ % file->rows_ == 0) &&
      size_t(std::min(file->rows_, file->height_)) * size_t(file->width_) * 4 <= kMostStripBytes;
  if (!sensible) return nullptr;

  // Rounded up: 600 rows in strips of 256 make 3, the last with 88.
  const size_t strips = size_t((file->height_ + file->rows_ - 1) / file->rows_);
  size_t begin = kHeader + strips * kStripHeader;
  if (begin > bytes->size()) return nullptr;
  for (size_t i = 0; i < strips; ++i) {
    const size_t header = kHeader + i * kStripHeader, size = number(*bytes, header, 4);
    // `begin` is never past the end here, so the difference can't wrap around.
    if (size > bytes->size() - begin) return nullptr;
    const std::string_view strip = std::string_view(*bytes).substr(begin, size);
    const auto checksum = crc32(0, reinterpret_cast<const uint8_t*>(strip.data()), uInt(size));
    if (checksum != number(*bytes, header + 4, 4)) return nullptr;
    file->strips_.push_back(strip);
    const std::optional<WebPBitstreamFeatures> features = featuresOf(strip);
    file->withLoss_ |= features && features->format == kWithLoss;
    begin += size;
  }
  if (begin != bytes->size()) return nullptr;
  file->bytes_ = std::move(bytes);
  return file;
}

std::optional<Picture> TextureFile::decode(size_t strip) const {
  const std::string_view packed = strips_[strip];
  const int rows = std::min(rows_, height_ - top(strip));
  const std::optional<WebPBitstreamFeatures> features = featuresOf(packed);
  // Compared before decoding, since the buffer is made for the header's size and not for what the
  // strip says of itself.
  if (!features || features->width != width_ || features->height != rows) return std::nullopt;

  Picture picture(width_, rows);
  std::vector<uint8_t>& pixels = picture.pixels;
  if (!WebPDecodeRGBAInto(bytesOf(packed), packed.size(), pixels.data(), pixels.size(), width_ * 4))
    return std::nullopt;
  // With loss, colour runs over the edges of what it belongs to. Nothing is to be seen where alpha is 0.
  if (features->format == kWithLoss)
    for (size_t i = 0; i < pixels.size(); i += 4)
      if (!pixels[i + 3]) pixels[i] = pixels[i + 1] = pixels[i + 2] = 0;
  return picture;
}

}  // namespace quennary
