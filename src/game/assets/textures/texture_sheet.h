#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/scope.h"
#include "display/texture.h"

namespace quennary {

/// One texture file in the graphics memory, from which pictures are cut. It is there from the moment when
/// somebody first asks for it, and its pixels follow: pictures that are cut before are empty, and fill
/// wherever they are shown. A large one lies on several pages, as making a single one of that size would hold
/// up the frame.
///
/// Descriptions of atlases give all places in pixels of the full art. On small devices the file has fewer,
/// and the sheet converts them.
class TextureSheet : public std::enable_shared_from_this<TextureSheet> {
 public:
  struct Layout {
    int width = 0, height = 0;  ///< in pixels of its own
    int pageRows = 1;           ///< no picture lies across a multiple of so many
    int shrunk = 1;             ///< how many pixels of the full art one of its own stands for, in a row
    bool subsampled = false;    ///< as in PageFormat
    friend bool operator==(const Layout&, const Layout&) = default;
  };
  /// `mipmap` as in PageFormat.
  explicit TextureSheet(bool mipmap = false) : mipmap_(mipmap) {}

  /// A part of it, in pixels of the full art, of which `scale` make a unit. It keeps all of the sheet.
  TexturePtr cut(const Rect& region, const Rect& frame = {}, float scale = 1);
  /// The same for one that another sheet has left empty.
  void cutInto(const std::shared_ptr<Texture>& texture, const Rect& region, const Rect& frame, float scale);
  bool filled() const { return state_ == State::filled; }
  /// Calls back once it is filled or late; at once when it is. Who waits holds it.
  void whenSettled(Scope& scope, std::function<void()> done);
  size_t bytes() const;  ///< that it takes by now
  /// Where it is plain white, see TexturePage.
  void setWhite(Point spot);

  // For the store, which fills it.
  Scope filling;  ///< all that is done for that; it ends with the sheet
  /// False when it already has another one.
  bool setLayout(const Layout& layout);
  PageFormat format() const { return {.mipmap = mipmap_, .subsampled = layout_.subsampled}; }
  /// Some rows of one page, from `top` on.
  void update(int top, const PageRows& strip);
  void updateWhenDrawn(int top, TexturePage::Decode strip);
  void settle(bool filled);

 private:
  enum class State { empty, late, filled };
  struct Part {
    Rect region, frame;
    float scale;
  };
  Texture textureOf(const Part& part) const;
  int heightOf(size_t page) const;
  TexturePage& pageAt(int top);

  const bool mipmap_;
  State state_ = State::empty;
  Layout layout_;
  Point white_{-1, -1};
  std::vector<std::shared_ptr<TexturePage>> pages_;  // each made when its first rows come
  std::vector<std::pair<std::weak_ptr<Texture>, Part>> unfilled_;
  std::vector<CallbackPtr<>> waiting_;
  const TexturePtr placeholder_ = placeholderTexture();
};
using TextureSheetPtr = std::shared_ptr<TextureSheet>;

}  // namespace quennary
