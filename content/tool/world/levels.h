#pragma once

#include "content/tool/world/art.h"

namespace quennary {

/// The clips of a line that comes in several strengths, NAMEa, NAMEb ..., each larger than the one before.
/// `make(level, width, height)` returns what draws the picture at a phase from 0 to 1.
template <class Make>
void eachLevel(const RecipeLine& line, Sheet& sheet, Make&& make) {
  for (const char letter : line.text("levels", "-")) {
    const int level = letter == '-' ? 0 : letter - 'a';
    const float grown = line.number("scale", 1) * (1 + 0.14f * float(level));
    RecipeLine one = line;
    if (letter != '-') one.words[1] += letter;
    const int width = int(line.number("width", 26) * grown) & ~1,
              height = int(line.number("height", 72) * grown) & ~1;
    const int count = line.whole("frames", 4);
    const auto draw = make(level, width, height);
    sheet.frames(one, count, [&](int i) { return draw(float(i) / float(count)); });
  }
}

}  // namespace quennary
