#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "display/texture.h"

namespace quennary {

/// A texture as it comes from the content store: lossless and packed in strips of some rows, each of which
/// can be decoded by itself. Its bytes come from outside: sizes and lengths are checked before memory is
/// taken, and a file that was cut off is none. content/README.md describes it byte by byte.
class TextureFile {
 public:
  using Bytes = std::shared_ptr<const std::string>;
  static constexpr int kLongestSide = 4096;

  /// None when this is no texture, or not all of it. Damage inside a strip shows when that is decoded.
  static std::shared_ptr<const TextureFile> read(Bytes bytes);

  int width() const { return width_; }
  int height() const { return height_; }
  float scale() const { return scale_; }  ///< pixels for each unit
  size_t strips() const { return ends_.size() - 1; }
  int rows() const { return rows_; }  ///< in a strip; the last one may have less
  int top(size_t strip) const { return int(strip) * rows_; }
  /// Nothing when it is damaged. Safe on every thread.
  std::optional<Picture> decode(size_t strip) const;

 private:
  Bytes bytes_;
  int width_ = 0, height_ = 0, rows_ = 0;
  float scale_ = 1;
  std::vector<size_t> ends_;  // of the packed strips, after where the first begins
};

}  // namespace quennary
