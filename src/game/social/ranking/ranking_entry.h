#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "base/value.h"
#include "game/social/alliances/pilot_picture.h"

namespace quennary {

/// One row of a ranking as the table shows it. What is missing in the server's record reads 0.
struct RankingEntry {
  enum class Kind { player, league, alliance };
  static constexpr size_t kCells = 6;

  /// A value column: the key in the server's record, and the language key of its title. Both are empty for
  /// a column that this kind leaves blank.
  struct Column {
    const char* key = "";
    const char* title = "";
  };
  struct Columns {
    const char *rankTitle, *nameKey, *nameTitle;
    std::array<Column, kCells> cells;
  };
  static const Columns& columnsOf(Kind kind);

  RankingEntry(const Value& record, Kind kind);

  Kind kind;
  int rank, faction;
  std::string name;
  std::array<std::optional<int64_t>, kCells> cells;
  PictureSource picture;
};

}  // namespace quennary
