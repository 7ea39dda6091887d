/*
 * Finds how far a pair of glyphs is to move together, from the "kern" feature of a positioning
 * table. The constructor walks the table once and keeps only the byte offsets of usable parts,
 * grouped by lookup; between() then searches the kept bytes anew for each pair. Lookups add up,
 * while within one lookup the first part that speaks about the pair decides. A count read beyond
 * the table's end is 0, so its loop ends at once.
 */
#include "display/fonts_kerning.h"

#include <algorithm>
#include <bit>
#include <set>

namespace quennary {
namespace {

constexpr uint32_t kKern = 0x6B65726E;  // "kern"
constexpr uint32_t kPairs = 2, kExtension = 9;
constexpr uint32_t kAdvance = 4;  // the bit of a value's format that says it has an advance
constexpr size_t kMostParts = 200;

}  // namespace

Kerning::Kerning(std::string table) : table_(std::move(table)) {
  const size_t features = number16(6), lookups = number16(8);
  std::set<uint32_t> used;  // each language's feature names its lookups, mostly the same ones
  for (uint32_t i = 0; i < number16(features); ++i) {
    const size_t record = features + 2 + size_t(i) * 6;
    if (number32(record) != kKern) continue;
    const size_t feature = features + number16(record + 4);
    for (uint32_t n = 0; n < number16(feature + 2); ++n) used.insert(number16(feature + 4 + size_t(n) * 2));
  }
  // The set gives each index once and in ascending order; a lookup kept twice would count twice in
  // between()'s sum.
  for (const uint32_t index : used)
    if (lookups && index < number16(lookups) && lookups_.size() < kMostParts)
      readLookup(lookups + number16(lookups + 2 + size_t(index) * 2));
  if (lookups_.empty()) table_ = {};
}

uint32_t Kerning::number16(size_t place) const {
  if (place + 2 > table_.size()) return 0;
  return uint32_t(uint8_t(table_[place])) << 8 | uint8_t(table_[place + 1]);
}

void Kerning::readLookup(size_t lookup) {
  const uint32_t type = number16(lookup);
  std::vector<size_t> parts;
  for (uint32_t i = 0; i < std::min<uint32_t>(number16(lookup + 4), kMostParts); ++i) {
    size_t part = lookup + number16(lookup + 6 + size_t(i) * 2);
    // An extension part only points onward: the real type is at byte 2, and the distance at byte 4
    // counts from the part itself, not from the lookup.
    if (type == kExtension) {
      if (number16(part + 2) != kPairs) continue;
      part += number32(part + 4);
    } else if (type != kPairs) {
      continue;
    }
    if (part < table_.size()) parts.push_back(part);
  }
  if (!parts.empty()) lookups_.push_back(std::move(parts));
}

// A binary search, so records must be sorted by glyph. A range also names its first glyph's
// position: 40 to 45 from position 10 puts glyph 42 at 12.
int Kerning::covered(size_t coverage, uint32_t glyph) const {
  const bool ranges = number16(coverage) == 2;
  const size_t size = ranges ? 6 : 2;
  uint32_t low = 0, high = number16(coverage + 2);
  while (low < high) {
    const uint32_t middle = (low + high) / 2;
    const size_t record = coverage + 4 + middle * size;
    const uint32_t first = number16(record), last = ranges ? number16(record + 2) : first;
    if (glyph < first)
      high = middle;
    else if (glyph > last)
      low = middle + 1;
    else
      return int(ranges ? number16(record + 4) + glyph - first : middle);
  }
  return -1;
}

// A glyph listed nowhere is in class 0, which is a real row or column of find()'s grid, not a
// failure.
uint32_t Kerning::classOf(size_t classes, uint32_t glyph) const {
  if (number16(classes) == 1) {
    const uint32_t first = number16(classes + 2);
    const bool listed = glyph >= first && glyph - first < number16(classes + 4);
    return listed ? number16(classes + 6 + size_t(glyph - first) * 2) : 0;
  }
  uint32_t low = 0, high = number16(classes + 2);
  while (low < high) {
    const uint32_t middle = (low + high) / 2;
    const size_t record = classes + 4 + size_t(middle) * 6;
    if (glyph < number16(record))
      high = middle;
    else if (glyph > number16(record + 2))
      low = middle + 1;
    else
      return number16(record + 4);
  }
  return 0;
}

bool Kerning::find(size_t part, uint32_t left, uint32_t right, int& amount) const {
  const int index = covered(part + number16(part + 2), left);
  if (index < 0) return false;
  // Each set bit of a format stands for one two-byte number. Format 5 has one bit below the
  // advance's, so its value takes 4 bytes and the advance begins at byte 2.
  const uint32_t first = number16(part + 4), second = number16(part + 6);
  const size_t firstSize = size_t(std::popcount(first)) * 2, secondSize = size_t(std::popcount(second)) * 2;
  // The advance follows the two places, where they are given.
  const size_t advance = size_t(std::popcount(first & (kAdvance - 1))) * 2;
  const auto read = [&](size_t value) { amount = first & kAdvance ? signed16(value + advance) : 0; };

  if (number16(part) == 1) {
    const size_t pairs = part + number16(part + 10 + size_t(index) * 2);
    const size_t size = 2 + firstSize + secondSize;
    uint32_t low = 0, high = number16(pairs);
    while (low < high) {
      const uint32_t middle = (low + high) / 2;
      const size_t record = pairs + 2 + middle * size;
      const uint32_t glyph = number16(record);
      if (glyph == right) {
        read(record + 2);
        return true;
      }
      (right < glyph ? high : low) = right < glyph ? middle : middle + 1;
    }
    // A later part of the same lookup may still list the pair, so the search goes on.
    return false;
  }
  if (number16(part) != 2) return false;
  const uint32_t row = classOf(part + number16(part + 8), left);
  const uint32_t column = classOf(part + number16(part + 10), right);
  // Cells lie row by row: with 3 columns, row 1 and column 2 is cell 5.
  const uint32_t columns = number16(part + 14);
  if (row < number16(part + 12) && column < columns)
    read(part + 16 + (size_t(row) * columns + column) * (firstSize + secondSize));
  // True even when the amount stays 0, which keeps later parts from being asked.
  return true;
}

int Kerning::between(uint32_t left, uint32_t right) const {
  int sum = 0;
  for (const std::vector<size_t>& parts : lookups_)
    for (const size_t part : parts) {
      int amount = 0;
      if (!find(part, left, right, amount)) continue;
      sum += amount;
      break;
    }
  return sum;
}

}  // namespace quennary
