#include <cstdint>

#include "base/log.h"
#include "display/text.h"
#include "display/text_layout.h"

using namespace quennary;

/// Sets a text in the face and draws its glyphs, as the game would with a font file from outside.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  showLogFrom(Level::error);
  Fonts& fonts = Fonts::shared();
  if (!fonts.add("fuzz", {reinterpret_cast<const char*>(bytes), size}, size % 2, int(size / 2 % 3))) return 0;
  static TextLayout layout;
  const TextStyle style{.font = "fuzz", .bold = true, .wrap = true, .shrink = true};
  layout.set("AVA To Жук 你好 fi 0123", style);
  layout.arrange(style, 60, 30);
  GlyphPicture picture;
  for (const TextLayout::Letter& letter : layout.letters())
    for (const uint16_t quarters : {40, 700})
      if (letter.face) letter.face->draw(letter.glyph, {quarters, letter.bolder, size % 4 == 0}, 1, picture);
  fonts.clear("fuzz");
  return 0;
}
