#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "display/texture.h"

namespace quennary {

/// A texture as it comes from the content store: in strips of some rows, each of which can be decoded by
/// itself. Its bytes come from outside: sizes and lengths are checked before memory is taken, and a file that
/// was cut off is none. content/README.md describes it byte by byte.
class TextureFile {
 public:
  using Bytes = std::shared_ptr<const std::string>;
  static constexpr int kLongestSide = 4096;

  /// None when this is no texture, not all of it, or damaged.
  static std::shared_ptr<const TextureFile> read(Bytes bytes);

  int width() const { return width_; }
  int height() const { return height_; }
  float scale() const { return scale_; }      ///< pixels of the full art for each unit
  int shrunk() const { return shrunk_; }      ///< how many of those one pixel stands for, in a row
  int pageRows() const { return pageRows_; }  ///< no picture lies across a multiple of so many
  /// Whether four pixels may share a hue: they do so already in art that is packed with loss, and art for
  /// high-density screens has more pixels than hues are seen.
  bool subsampled() const { return withLoss_ || scale_ / float(shrunk_) >= 2; }
  size_t strips() const { return strips_.size(); }
  int top(size_t strip) const { return int(strip) * rows_; }
  /// Nothing when it is no picture of that size. Safe on every thread.
  std::optional<Picture> decode(size_t strip) const;

 private:
  Bytes bytes_;
  int width_ = 0, height_ = 0, shrunk_ = 1, pageRows_ = 0;
  int rows_ = 0;  // in a strip; the last one may have less
  float scale_ = 1;
  bool withLoss_ = false;
  std::vector<std::string_view> strips_;
};

}  // namespace quennary
