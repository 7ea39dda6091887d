#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "display/fonts_kerning.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace quennary {

/// Everything that decides how the glyphs of one face look in pixels.
struct GlyphStyle {
  uint16_t quarters = 80;  ///< size in quarters of a pixel
  bool bolder = false;     ///< made heavier, for want of a bold face
  bool slanted = false;
  friend bool operator==(const GlyphStyle&, const GlyphStyle&) = default;
};

/// How much of each pixel a glyph covers; `left` and `top` lead from the pen on the baseline to the corner.
struct GlyphPicture {
  int left = 0, top = 0, width = 0, height = 0;
  std::vector<uint8_t> coverage;
};

/// One face of a font file, read by FreeType. Sizes and distances without a unit are parts of the font size.
class Face {
 public:
  /// Throws std::runtime_error with the reason when the bytes are no usable font.
  Face(std::shared_ptr<const std::string> bytes, int faceInFile);
  ~Face();
  Face(const Face&) = delete;
  Face& operator=(const Face&) = delete;

  uint32_t id() const { return id_; }        ///< never used again, even when the face has gone
  uint32_t glyph(char32_t character) const;  ///< 0 when it has none
  float advance(uint32_t glyph) const;
  float kerning(uint32_t left, uint32_t right);
  /// Draws a glyph, moved to the right by quarters of a pixel. False when it cannot be drawn; one without
  /// anything to see is empty.
  bool draw(uint32_t glyph, GlyphStyle style, int phase, GlyphPicture& picture);

 private:
  struct KnownPair {
    uint32_t pair = 0;
    float amount = 0;
  };

  std::shared_ptr<const std::string> bytes_;
  std::shared_ptr<FT_LibraryRec_> library_;
  std::unique_ptr<FT_FaceRec_, void (*)(FT_FaceRec_*)> face_;
  uint32_t id_;
  float unit_ = 0;
  uint16_t quarters_ = 0;
  Kerning kerning_;
  std::array<KnownPair, 512> pairs_;  // the same few pairs are asked for again and again
};

}  // namespace quennary
