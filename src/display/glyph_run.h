#pragma once

#include <memory>
#include <vector>

#include "display/glyph_pages.h"
#include "display/text_layout.h"

namespace quennary {

/// A text's glyphs as quads, ready to be drawn again and again. They are placed for one size in pixels; while
/// the text is being scaled they are stretched, and once it rests they are placed anew, to be sharp.
class GlyphRun {
 public:
  struct Shadow {
    float alpha = 0;
    Rgb color = 0;
    Point offset{0, 1};  ///< in units of the text
  };

  /// The layout has changed, so the glyphs must be placed again.
  void changed() { current_ = false; }
  /// Draws the text with its own colour (spans may have others), over its shadow.
  void draw(Renderer& renderer, const Look& look, const TextLayout& layout, Rgb color, Shadow shadow);

 private:
  struct Quad {
    float x, y, width, height;  // from the text's corner, in the pixels it was placed for
    uint16_t u, v, across, down;
    uint8_t page;
    uint32_t span;
  };
  float chooseScale(const GlyphPages& pages, const TextLayout& layout, float wanted);
  bool usable(GlyphPages& pages) const;
  void place(GlyphPages& pages, const TextLayout& layout);
  void underline(const TextLayout& layout, const TextLayout::Line& line);
  void findColors(const Look& look, const TextLayout& layout, Rgb color, float less);
  void drawQuads(Renderer& renderer, const GlyphPages& pages, Blend blend, const Shadow& shadow);
  void write(Vertex* vertices, size_t first, size_t count, Point offset, uint32_t shade) const;

  std::vector<Quad> quads_;  // by page
  std::vector<std::shared_ptr<GlyphSet>> sets_;
  const GlyphPages* pages_ = nullptr;
  std::vector<uint32_t> colors_;  // of the spans, in this frame
  Matrix matrix_;                 // from the pixels as placed to those of the screen
  bool exact_ = false;            // they are the same, but for whole steps
  bool current_ = false, complete_ = false;
  float scale_ = 0;  // pixels for each unit, as placed
  float asked_ = 0;  // as drawn last
  uint64_t movedIn_ = 0;
};

}  // namespace quennary
