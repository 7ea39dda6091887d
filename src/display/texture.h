#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "base/signal.h"
#include "display/geometry.h"

namespace quennary {

/// A bitmap in main memory, from a decoder or drawn at run time: premultiplied RGBA, four bytes a pixel, rows
/// from the top.
struct Picture {
  int width = 0, height = 0;
  std::vector<uint8_t> pixels;

  Picture() = default;
  Picture(int w, int h) : width(w), height(h), pixels(size_t(w) * size_t(h) * 4) {}
  uint8_t* at(int x, int y) { return &pixels[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
  const uint8_t* at(int x, int y) const { return &pixels[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
  bool empty() const { return pixels.empty(); }
};

/// How a page keeps its pixels in the graphics memory.
struct PageFormat {
  /// Adds one mipmap level, for a quarter more memory: detailed art that is shown smaller than it is (ships
  /// seen from afar) would shimmer with each movement.
  bool mipmap = false;
  /// Chroma subsampling: each pixel has a brightness and an alpha of its own, and four share a hue. That
  /// takes 2.5 bytes a pixel instead of 4. Art that was packed with loss has no more in it than that.
  bool subsampled = false;
};
constexpr int subsampledSize(int pixels) { return (pixels + 1) / 2; }

/// Some rows of a page as the graphics memory takes them. Converting is work, and safe on every thread.
struct PageRows {
  PageRows(Picture rows, PageFormat format);

  int width, height;
  std::vector<uint8_t> pixels;  ///< as in Picture; subsampled: brightness and alpha
  std::vector<uint8_t> half;    ///< the mipmap level
  using Hue = std::array<uint8_t, 2>;
  std::vector<Hue> hues;  ///< subsampled: the shares of red and blue in the colour of four pixels
};

/// One picture in the graphics memory, from which many textures are cut. It lives as long as any of them is
/// shown or kept; nobody frees it by hand. After the graphics context was lost it is filled again by
/// `refill`, or from a copy it kept when there is none.
class TexturePage {
 public:
  using Refill = std::function<Picture()>;
  static std::shared_ptr<TexturePage> create(Picture picture, Refill refill = {});
  /// Empty and to be drawn into (glyphs, snapshots).
  static std::shared_ptr<TexturePage> create(int width, int height);
  /// To be filled with update(), part by part, before anybody shows it: large pictures cost no frame too much
  /// that way. After the graphics context was lost it is empty until whoever filled it does so again.
  static std::shared_ptr<TexturePage> reserve(int width, int height, PageFormat format = {});
  ~TexturePage();
  TexturePage(const TexturePage&) = delete;
  TexturePage& operator=(const TexturePage&) = delete;

  int width() const { return width_; }
  int height() const { return height_; }
  /// Places in pixels as vertices count them.
  uint16_t across(float x) const { return uint16_t(x * 65535 / float(width_) + 0.5f); }
  uint16_t down(float y) const { return uint16_t(y * 65535 / float(height_) + 0.5f); }
  size_t bytes() const;
  uint32_t handle();
  /// The second texture of a subsampled page, else 0. After handle(), which makes it.
  uint32_t hues() const { return hues_; }
  /// Replaces a part of a page whose format is the usual one; pixels as in Picture.
  void update(int x, int y, const Picture& part);
  /// Replaces whole rows in the page's own format, from `y` on, which is even.
  void update(int y, const PageRows& rows);
  /// The same for rows that are only decoded, and only take memory, once the page is drawn.
  using Decode = std::function<std::optional<Picture>()>;
  void updateWhenDrawn(int y, Decode decode) { undrawn_.emplace_back(y, std::move(decode)); }
  bool decoded() const { return undrawn_.empty(); }

  /// Linear filtering is the default; pixel art and 1:1 art may want it off.
  void setSmooth(bool smooth);

  /// A spot inside that is plain white, in pixels: with it, solid areas are drawn in one go with this page's
  /// pictures. Negative when it has none.
  float whiteX = -1, whiteY = -1;

  static size_t bytesInUse();
  /// For the renderer: the graphics context, with all its handles, was lost or restored.
  static void contextLost();
  static void contextRestored();

 private:
  TexturePage(int width, int height, PageFormat format = {});
  void upload(const uint8_t* pixels);  // none: reserves the memory only

  int width_, height_;
  const PageFormat format_;
  uint32_t handle_ = 0, hues_ = 0;
  bool smooth_ = true;
  Refill refill_;
  std::vector<uint8_t> kept_;
  std::vector<std::pair<int, Decode>> undrawn_;
};

/// A named part of a page as it is shown: `region` in the page's pixels; `frame` tells where the region lies
/// in the untrimmed picture (x, y are the trimmed edges as offsets) and how large that picture is. `scale` is
/// the number of pixels for each unit, above 1 for art made for high-density screens.
class Texture {
 public:
  Texture(std::shared_ptr<TexturePage> page, Rect region, Rect frame = {}, float scale = 1);
  static std::shared_ptr<const Texture> whole(Picture picture);
  /// Marks one whose pixels are still on their way. It is as large as it will be, and whoever shows it
  /// needn't know: fill() brings the pixels wherever it is seen.
  void expectPixels() { filling_ = std::make_shared<Signal<>>(); }
  void fill(const Texture& with);
  bool filled() const { return !filling_; }
  /// Raised by fill(); for those that are not filled.
  Signal<>& filling() const { return *filling_; }

  const std::shared_ptr<TexturePage>& page() const { return page_; }
  const Rect& region() const { return region_; }  ///< in pixels of the page
  float width() const { return width_; }          ///< as shown, trimmed edges included
  float height() const { return height_; }
  const Rect& inner() const { return inner_; }  ///< where the pixels lie in width x height
  float scale() const { return scale_; }

 private:
  std::shared_ptr<TexturePage> page_;
  Rect region_, inner_;
  float width_, height_, scale_;
  std::shared_ptr<Signal<>> filling_;
};

using TexturePtr = std::shared_ptr<const Texture>;

/// What is shown for a missing or broken texture: nothing to players, a striped sign to those who make or
/// test the game.
TexturePtr placeholderTexture();
/// Whether that sign is shown; it is until somebody says no.
void showPlaceholders(bool shown);

}  // namespace quennary
