#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace quennary {

/// How much closer two glyphs stand than their widths say, from the positioning table ("GPOS") that today's
/// font files have and FreeType does not read. The table comes from outside: places beyond its end read as
/// nothing.
class Kerning {
 public:
  Kerning() = default;
  explicit Kerning(std::string table);

  bool empty() const { return lookups_.empty(); }
  /// In units of the font; mostly negative.
  int between(uint32_t left, uint32_t right) const;

 private:
  uint32_t number16(size_t place) const;
  uint32_t number32(size_t place) const { return number16(place) << 16 | number16(place + 2); }
  int signed16(size_t place) const { return int16_t(number16(place)); }
  void readLookup(size_t lookup);
  /// Position of a glyph in a coverage table, or -1.
  int covered(size_t coverage, uint32_t glyph) const;
  uint32_t classOf(size_t classes, uint32_t glyph) const;
  /// Whether this part speaks about the pair, and so ends the search in its lookup.
  bool find(size_t part, uint32_t left, uint32_t right, int& amount) const;

  std::string table_;
  std::vector<std::vector<size_t>> lookups_;  // where the parts with pairs begin
};

}  // namespace quennary
