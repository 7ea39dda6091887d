#pragma once

#include <memory>
#include <vector>

#include "display/texture.h"

namespace quennary {

/// One texture file in the graphics memory, from which pictures are cut. A large one lies on several pages,
/// as making a single one of that size would hold up the frame.
///
/// Descriptions of atlases give all places in pixels of the full art. On small devices the file has fewer,
/// and the sheet converts them.
class TextureSheet {
 public:
  struct Layout {
    int width, height;  ///< in pixels of its own
    int pageRows;       ///< no picture lies across a multiple of so many
    float scale = 1;    ///< pixels of the full art for each unit
    int shrunk = 1;     ///< how many of those one of its own stands for, in a row
    friend bool operator==(const Layout&, const Layout&) = default;
  };
  /// `shrinks` as for TexturePage::reserve().
  explicit TextureSheet(const Layout& layout, bool shrinks = false);

  const Layout& layout() const { return layout_; }
  float scale() const { return layout_.scale; }
  /// All of it, page by page, as a description would give it.
  std::vector<Rect> pages() const;
  size_t bytes() const;
  /// Fills some rows of one page, from `top` on.
  void update(int top, const Picture& strip);
  /// Where it is plain white, see TexturePage.
  void setWhite(Point spot) const;

 private:
  friend std::shared_ptr<const Texture> cutTexture(const std::shared_ptr<const TextureSheet>&, const Rect&,
                                                   const Rect&, float);
  int heightOf(size_t page) const;

  Layout layout_;
  bool shrinks_;
  std::vector<std::shared_ptr<TexturePage>> pages_;  // each made when its first rows come
};
using TextureSheetPtr = std::shared_ptr<const TextureSheet>;

/// A part of a sheet, given in pixels of the full art; it keeps all of the sheet. Without a sheet it is a
/// placeholder as large as the part would be.
TexturePtr cutTexture(const TextureSheetPtr& sheet, const Rect& region, const Rect& frame, float scale = 1);

}  // namespace quennary
