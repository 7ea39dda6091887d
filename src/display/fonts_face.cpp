#include "display/fonts_face.h"

#include <ft2build.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H

namespace quennary {
namespace {

constexpr FT_Pos kLargest = 1024 * 64;  // a glyph that would be larger is none
/// Lightly hinted: lines meet the pixel rows, widths stay as they were designed.
constexpr FT_Int32 kHinted = FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP;

std::shared_ptr<FT_LibraryRec_> library() {
  static std::weak_ptr<FT_LibraryRec_> shared;
  if (auto open = shared.lock()) return open;
  FT_Library made = nullptr;
  if (FT_Init_FreeType(&made)) throw std::runtime_error("FreeType does not start");
  std::shared_ptr<FT_LibraryRec_> open(made, [](FT_Library old) { FT_Done_FreeType(old); });
  shared = open;
  return open;
}

std::string table(FT_Face face, FT_ULong tag) {
  FT_ULong size = 0;
  if (FT_Load_Sfnt_Table(face, tag, 0, nullptr, &size) || size == 0) return {};
  std::string bytes(size, '\0');
  const bool failed = FT_Load_Sfnt_Table(face, tag, 0, reinterpret_cast<FT_Byte*>(bytes.data()), &size) != 0;
  return failed ? std::string() : bytes;
}

/// At some sizes hinting raises the round capitals of some faces a pixel above the straight ones.
bool hintsCapitalsEvenly(FT_Face face) {
  const auto top = [face](FT_ULong letter) {
    return FT_Load_Char(face, letter, kHinted) ? 0 : face->glyph->metrics.horiBearingY;
  };
  return top('B') == top('H');
}

uint32_t nextId() {
  static uint32_t last = 0;
  return ++last;
}

}  // namespace

Face::Face(std::shared_ptr<const std::string> bytes, int faceInFile)
    : bytes_(std::move(bytes)),
      library_(library()),
      face_(nullptr, [](FT_Face face) { FT_Done_Face(face); }),
      id_(nextId()) {
  FT_Face face = nullptr;
  const FT_Error error = FT_New_Memory_Face(library_.get(), reinterpret_cast<const FT_Byte*>(bytes_->data()),
                                            FT_Long(bytes_->size()), std::max(faceInFile, 0), &face);
  if (error) throw std::runtime_error("it is no font file, or damaged, or has no face of this number");
  face_.reset(face);
  if (!FT_IS_SCALABLE(face) || face->units_per_EM == 0 || face->num_glyphs <= 0)
    throw std::runtime_error("it has no outlines");
  if (!face->charmap && FT_Select_Charmap(face, FT_ENCODING_UNICODE))
    throw std::runtime_error("it does not say which characters it has");
  unit_ = 1.f / float(face->units_per_EM);
  kerning_ = Kerning(table(face, FT_MAKE_TAG('G', 'P', 'O', 'S')));
}

Face::~Face() = default;

uint32_t Face::glyph(char32_t character) const { return FT_Get_Char_Index(face_.get(), character); }

float Face::advance(uint32_t glyph) const {
  FT_Fixed units = 0;
  if (FT_Get_Advance(face_.get(), glyph, FT_LOAD_NO_SCALE, &units)) return 0;
  return std::clamp(float(units) * unit_, 0.f, 8.f);
}

float Face::kerning(uint32_t left, uint32_t right) {
  if (kerning_.empty() && !FT_HAS_KERNING(face_)) return 0;
  const uint32_t pair = left << 16 | (right & 0xFFFF);
  KnownPair& known = pairs_[(left * 31 + right) % pairs_.size()];
  if (known.pair != pair) {
    FT_Vector old{0, 0};
    if (kerning_.empty()) FT_Get_Kerning(face_.get(), left, right, FT_KERNING_UNSCALED, &old);
    const float units = kerning_.empty() ? float(old.x) : float(kerning_.between(left, right));
    known = {pair, std::clamp(units * unit_, -1.f, 1.f)};
  }
  return known.amount;
}

bool Face::draw(uint32_t glyph, GlyphStyle style, int phase, GlyphPicture& picture) {
  picture = {.coverage = std::move(picture.coverage)};
  FT_Face face = face_.get();
  if (quarters_ != style.quarters) {
    if (FT_Set_Char_Size(face, 0, FT_F26Dot6(style.quarters) * 16, 72, 72)) return false;
    quarters_ = style.quarters;
    // FreeType keeps this field for its callers.
    face->size->generic.data = hintsCapitalsEvenly(face) ? nullptr : face;
  }
  const bool hinted = !face->size->generic.data;
  if (FT_Load_Glyph(face, glyph, hinted ? kHinted : FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return false;
  if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return false;
  FT_Outline& outline = face->glyph->outline;
  if (style.bolder) {
    const FT_Pos more = FT_Pos(style.quarters) * 16 / 24;
    FT_Outline_EmboldenXY(&outline, more, more / 3);
    FT_Outline_Translate(&outline, -more / 2, 0);
  }
  if (style.slanted) {
    const FT_Matrix slant{0x10000, 0x3800, 0, 0x10000};
    FT_Outline_Transform(&outline, &slant);
  }
  FT_Outline_Translate(&outline, phase * 16, 0);
  FT_BBox box;
  FT_Outline_Get_CBox(&outline, &box);
  if (std::min(box.xMin, box.yMin) < -kLargest || std::max(box.xMax, box.yMax) > kLargest) return false;
  if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL)) return false;

  const FT_Bitmap& drawn = face->glyph->bitmap;
  picture.left = face->glyph->bitmap_left;
  picture.top = face->glyph->bitmap_top;
  picture.width = int(drawn.width);
  picture.height = int(drawn.rows);
  picture.coverage.resize(size_t(drawn.width) * drawn.rows);
  for (unsigned row = 0; row < drawn.rows; ++row)
    std::copy_n(drawn.buffer + ptrdiff_t(row) * drawn.pitch, drawn.width,
                picture.coverage.begin() + ptrdiff_t(size_t(row) * drawn.width));
  return true;
}

}  // namespace quennary
