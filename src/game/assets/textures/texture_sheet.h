#pragma once

#include <memory>
#include <vector>

#include "display/texture.h"

namespace quennary {

/// One texture file in the graphics memory, from which pictures are cut. A large one lies on several pages,
/// as making a single one of that size would hold up the frame; what lies across the end of a page is on the
/// next one too.
class TextureSheet {
 public:
  /// It is filled strip by strip, each of `rows`. Without `pictures`, the places that will be cut, it is one
  /// page. `shrinks` as for TexturePage::reserve().
  TextureSheet(int width, int height, float scale, int rows, const std::vector<Rect>& pictures,
               bool shrinks = false);

  int width() const { return width_; }
  int height() const { return height_; }
  float scale() const { return scale_; }  ///< pixels for each unit
  size_t bytes() const;
  void update(int top, const Picture& strip);
  /// Where it is plain white, see TexturePage.
  void setWhite(Point spot) const;

 private:
  friend std::shared_ptr<const Texture> cutTexture(const std::shared_ptr<const TextureSheet>&, const Rect&,
                                                   const Rect&, float);
  struct Page {
    int top, height;
    std::shared_ptr<TexturePage> page;  // made when its first rows come
  };
  int width_, height_;
  float scale_;
  bool shrinks_;
  std::vector<Page> pages_;
};
using TextureSheetPtr = std::shared_ptr<const TextureSheet>;

/// A part of a sheet, given in its pixels; it keeps all of the sheet. Without a sheet it is a placeholder as
/// large as the part would be.
TexturePtr cutTexture(const TextureSheetPtr& sheet, const Rect& region, const Rect& frame, float scale = 1);

}  // namespace quennary
