#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace quennary {

/// Hashes texts of all kinds alike, so that a map can be searched without making a string.
struct TextHash {
  using is_transparent = void;
  size_t operator()(std::string_view text) const noexcept { return std::hash<std::string_view>()(text); }
};

template <class Kind>
using TextMap = std::unordered_map<std::string, Kind, TextHash, std::equal_to<>>;

}  // namespace quennary
