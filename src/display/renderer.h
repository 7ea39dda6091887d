#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "display/color_matrix.h"
#include "display/geometry.h"
#include "display/texture.h"

namespace quennary {

class GlyphPages;

enum class Blend : uint8_t {
  inherit,  ///< as the parent
  normal,
  add,
  screen,
  none,  ///< replaces what lies below, for full backgrounds
};

/// The transform and colour that an object inherits from its ancestors.
struct Look {
  Matrix matrix;
  float red = 1, green = 1, blue = 1, alpha = 1;
  Blend blend = Blend::normal;
  bool bright = false;    ///< colours may be above 1
  uint32_t packed = ~0u;  ///< color(), kept for the many children that add nothing to it

  /// The colour as vertices take it: multiplied by its alpha; parts above 1 are cut.
  uint32_t color() const {
    const float full = alpha * 255;
    const auto part = [full](float value) { return uint32_t(int(std::min(value, full) + 0.5f)); };
    return part(red * full) | part(green * full) << 8 | part(blue * full) << 16 |
           (blend == Blend::add ? 0 : part(full) << 24);
  }
  void multiply(Rgb by) {
    red *= float(by >> 16 & 255) * (1 / 255.f);
    green *= float(by >> 8 & 255) * (1 / 255.f);
    blue *= float(by & 255) * (1 / 255.f);
  }
  /// What shines more than vertices can hold is drawn again, adding the rest, until nothing is left:
  /// `do { ... look.color() ... } while (look.bright && look.another());`
  bool another() {
    red = std::max(0.f, red - 1), green = std::max(0.f, green - 1), blue = std::max(0.f, blue - 1);
    blend = Blend::add;
    return red > 0 || green > 0 || blue > 0;
  }
};

/// One corner of a quad on its way to the screen: place in pixels, place in the texture (0 to 65535), colour
/// multiplied by its alpha.
struct Vertex {
  float x, y;
  uint16_t u, v;
  uint32_t color;
};

/// Collects the quads of a frame in one buffer and draws them at its end, in as few calls as page, blend
/// mode, clip and colour matrix allow. Every primitive is a quad; a triangle repeats its last corner.
class Renderer {
 public:
  /// Needs the current OpenGL context.
  Renderer();
  ~Renderer();

  /// Begins a frame of this size in pixels, over a colour or (target given) into a transparent texture.
  void begin(int width, int height, Rgb background = 0);
  void begin(const std::shared_ptr<TexturePage>& target);
  void end();

  /// Room for `count` quads of four vertices each; fill all of them before the next call. Who gives them one
  /// colour may tell it here: quads that are all white are drawn without multiplying.
  Vertex* quads(TexturePage& page, Blend blend, size_t count = 1, uint32_t color = 0) {
    // Additive drawing is normal drawing with an alpha of zero, so both share a batch.
    const Blend mode = blend == Blend::add ? Blend::normal : blend;
    if (&page != page_ || mode != blend_ || !fits(count)) [[unlikely]]
      change(page, mode, count);
    colored_ |= ~color;
    Vertex* place = next_;
    next_ += 4 * count;
    return place;
  }
  /// A page to draw plain colour with: the current one when it has a white spot.
  TexturePage& solidPage() const;

  /// Limits drawing to a rectangle in pixels, inside the limits that already hold.
  void pushClip(const Rect& pixels);
  void popClip();
  const Rect& clip() const { return clips_.back(); }

  /// Shows what follows only as far as a shape covers each pixel: `drawShape` draws it, within this area.
  template <class Shape>
  void pushMask(const Rect& pixels, Shape&& drawShape) {
    if (!beginMask(pixels)) return;
    drawShape();
    endMask();
  }
  void popMask();
  /// Whether the shape of a mask is being drawn, of which only the alpha counts.
  bool drawsMask() const { return surface_.shape; }

  /// Draws what follows by itself, within this area, and then shows it as one image.
  void pushGroup(const Rect& pixels);
  void popGroup(float alpha, Blend blend);

  void pushColorMatrix(const ColorMatrix& matrix);
  void popColorMatrix();

  /// Until popSorted(), quads are drawn by their depth, and those of one depth page by page with glyphs last,
  /// instead of in the order in which they come. A clip, mask or colour matrix in between is still right, but
  /// ends all batches. See SortedContainer.
  ///
  /// With `keepsOverlaps` depths don't count, and quads only pass those that they don't overlap: the picture
  /// is the same as without sorting. See BatchedContainer.
  void pushSorted(bool keepsOverlaps = false);
  void popSorted();
  /// Higher depths lie on top. Returns the depth that held before.
  int setDepth(int depth) {
    if (sorting_ > 0 && depth != depth_) page_ = nullptr;
    const int before = depth_;
    depth_ = depth;
    return before;
  }

  /// Waits until everything is drawn; for measurements.
  void finish();
  /// What is drawn so far, rows from the top: the finished picture, or a texture before its end().
  Picture read();

  int width() const { return width_; }
  int height() const { return height_; }
  struct Counts {
    size_t quads = 0, draws = 0;
  };
  const Counts& lastCounts() const { return counts_; }

  /// The number of frames begun.
  uint64_t frameNumber() const { return frameNumber_; }
  bool drawsIntoTexture() const { return intoTexture_; }
  /// Off for frames that nobody sees: art that nothing has needed yet isn't decoded for them, and plain white
  /// takes its place.
  bool decodesArt = true;
  /// The glyph cache of the texts. It is kept here to share the lifetime of the graphics context.
  std::shared_ptr<GlyphPages> glyphs;

  void contextLost();
  void contextRestored();

 private:
  struct Graphics;
  void start(int width, int height);
  void change(TexturePage& page, Blend mode, size_t count);
  bool fits(size_t count) const {  // also before there is any room
    return uintptr_t(next_) + 4 * count * sizeof(Vertex) <= uintptr_t(end_);
  }
  void openPile(TexturePage& page, Blend mode, size_t count);
  void closePile();
  void drawPiles();
  void rankByDepth();
  void rankByOverlap();
  bool keepsOverlaps() const { return overlapBits_ & 1; }
  void breakBatch() { page_ = nullptr; }
  void openBatch();  // on the surface and within the clip that hold now
  void closeBatch();
  void flush();
  void finishPart();
  static constexpr int kNone = -1;
  /// The current render target: numbers of layers (see Graphics), or none of them.
  struct Surface {
    int target = kNone;  // none: the frame itself
    int mask = kNone;
    bool shape = false;  // of a mask
  };
  bool beginMask(const Rect& pixels);
  void endMask();
  bool enterLayer(const Rect& pixels, bool shape);
  void leave();
  int findLayer(const Rect& area);

  TexturePage* page_ = nullptr;
  Blend blend_ = Blend::normal;
  uint32_t colored_ = 0;  // 0 while all of the batch is white
  Vertex* next_ = nullptr;
  Vertex* end_ = nullptr;
  std::vector<Rect> clips_;
  std::vector<ColorMatrix> matrices_;
  Surface surface_;
  std::vector<Surface> outer_;  // those to go back to
  std::unique_ptr<Graphics> graphics_;
  int width_ = 0, height_ = 0;
  uint64_t frameNumber_ = 0;
  int sorting_ = 0, depth_ = 0;
  uint32_t overlapBits_ = 0;  // one for each pushSorted(), the newest lowest
  bool intoTexture_ = false;
  Counts counts_;
};

}  // namespace quennary
