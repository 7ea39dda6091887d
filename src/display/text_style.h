#pragma once

#include <cstdint>
#include <string>

#include "display/geometry.h"

namespace quennary {

enum class Align : uint8_t { left, centre, right };
enum class Vertical : uint8_t { top, middle, bottom };

struct TextStyle {
  std::string font = "text";  ///< a name of Fonts: "text", "heading", ...
  float size = 20;            ///< of the letters, as in any drawing program; a line is 1.2 times as high
  Rgb color = 0xE8F0F8;
  bool bold = false;
  Align align = Align::left;
  Vertical vertical = Vertical::top;
  float leading = 0;        ///< added between lines
  float spacing = 0;        ///< added between letters
  bool wrap = true;         ///< at words, or between any two characters of Chinese and Japanese
  bool fillsEnd = true;     ///< no short word stands alone in the last line
  bool capitals = false;    ///< shows small letters as capitals; the text itself stays
  bool shrink = false;      ///< to fit the box, down to half its size
  bool evenDigits = false;  ///< all equally wide, so that a running number stands still
  float shadow = 0.6f;      ///< opacity of the one-unit shadow below; 0 for none
  Rgb shadowColor = 0;

  friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

}  // namespace quennary
