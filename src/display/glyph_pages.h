#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "display/fonts_face.h"
#include "display/renderer.h"

namespace quennary {

/// Where a drawn glyph lies in its page, and where it belongs beside the pen, in pixels. Around it lies an
/// empty border of one.
struct GlyphSpot {
  int16_t left = 0, top = 0, width = 0, height = 0;
  uint16_t u = 0, v = 0, across = 0, down = 0;  ///< in the page, as vertices count
  uint8_t page = 0;
};

/// The glyphs drawn so far of one face in one style. Texts hold on to those they use; one that is no longer
/// alive has lost its place in the pages and is asked for anew.
class GlyphSet {
 public:
  bool alive() const { return alive_; }

 private:
  friend class GlyphPages;
  struct Strip {
    uint8_t page;
    uint16_t x, y, height, used;
  };
  bool alive_ = true;
  uint64_t lastUsed_ = 0;
  GlyphStyle style_;
  uint32_t face_ = 0;
  std::unordered_map<uint32_t, GlyphSpot> spots_;  // by glyph and phase
  std::vector<Strip> strips_;
};

/// The glyphs of all texts that one renderer draws, in pages of 1024 x 1024 pixels. A page is four columns,
/// cut into strips as high as the glyphs of one set need; a set that nobody has used for long gives its
/// strips back. Drawing new glyphs is spread over several pictures when there are very many, and those of one
/// picture reach the graphics memory together, just before it is drawn.
class GlyphPages {
 public:
  static constexpr int kSide = 1024;

  static GlyphPages& of(Renderer& renderer) {
    if (!renderer.glyphs) [[unlikely]]
      renderer.glyphs = std::make_shared<GlyphPages>();
    GlyphPages& pages = *renderer.glyphs;
    if (pages.frameNumber_ != renderer.frameNumber()) pages.begin(renderer);
    return pages;
  }
  GlyphPages() = default;
  ~GlyphPages();

  std::shared_ptr<GlyphSet> set(const Face& face, GlyphStyle style);
  void use(GlyphSet& set) const { set.lastUsed_ = frameNumber_; }
  /// Where a glyph lies, drawn now if need be. nullptr when this frame has had its share of new ones.
  const GlyphSpot* spot(GlyphSet& set, Face& face, uint32_t glyph, int phase);
  TexturePage& page(size_t index) const { return *pages_[index].texture; }
  bool holds(const TexturePage& texture) const {
    return std::any_of(pages_.begin(), pages_.end(),
                       [&](const Page& one) { return one.texture.get() == &texture; });
  }
  /// For the renderer, before it draws what was collected.
  void upload() {
    if (!fresh_.empty()) [[unlikely]]
      uploadFresh();
  }

  /// Whether this frame is drawn into a texture, where it stays and so has to be exact.
  bool intoTexture() const { return intoTexture_; }
  /// Whether everything is drawn at once, however long it takes.
  bool unlimited() const { return unlimited_; }
  /// The size nearest to the wanted one that glyphs are there for, or 0 when none is near.
  uint16_t similar(const Face& face, GlyphStyle style) const;
  uint64_t frameNumber() const { return frameNumber_; }

 private:
  struct Gap {
    uint16_t y, height;
  };
  struct Page {
    std::shared_ptr<TexturePage> texture;  // none where one was given back
    std::vector<uint8_t> coverage;         // what it shows, one byte a pixel
    std::array<std::vector<Gap>, 4> gaps;  // of each column, from the top
  };
  /// A part of a strip that was drawn since the last upload.
  struct Fresh {
    size_t page;
    int x, y, width, height;
  };
  void begin(const Renderer& renderer);
  bool place(GlyphSet& set, GlyphSpot& spot);
  bool findStrip(GlyphSet::Strip& strip);
  void release(const GlyphSet::Strip& strip);
  bool releaseUnused(uint64_t pictures);
  void emptyLastPage();
  void moveDown(GlyphSet& set, GlyphSet::Strip& strip);
  bool addPage();
  void keep(size_t page, int x, int y);
  void uploadFresh();

  std::vector<Page> pages_;
  std::unordered_map<uint64_t, std::shared_ptr<GlyphSet>> sets_;
  uint64_t frameNumber_ = 0;
  bool intoTexture_ = false, unlimited_ = false;
  double began_ = 0, budget_ = 0, spent_ = 0;  // seconds: this frame's beginning, and for new glyphs in it
  GlyphPicture drawn_;
  std::vector<Fresh> fresh_;
};

}  // namespace quennary
