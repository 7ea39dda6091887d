#include "content/tool/world/drawings.h"

namespace quennary {

DrawLine drawingOf(const RecipeLine& line) {
  static constexpr std::pair<std::string_view, DrawLine> kDrawings[] = {
      {"hull", drawHullLine},
  };
  for (const auto& [word, draw] : kDrawings)
    if (line.word(0) == word) return draw;
  line.fail("nothing draws this");
}

}  // namespace quennary
