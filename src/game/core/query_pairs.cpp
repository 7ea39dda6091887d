#include "game/core/query_pairs.h"

#include <algorithm>
#include <cctype>
#include <cstdint>

namespace quennary {

QueryPairs queryPairs(std::string_view text) {
  const auto takeUntil = [](std::string_view& rest, char separator) {
    const std::string_view part = rest.substr(0, rest.find(separator));
    rest.remove_prefix(std::min(rest.size(), part.size() + 1));
    return part;
  };
  QueryPairs pairs;
  while (!text.empty()) {
    std::string_view pair = takeUntil(text, '&');
    const std::string key(takeUntil(pair, '='));
    pairs[key] = takeUntil(pair, '=');
  }
  return pairs;
}

std::string urlUnescaped(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    const bool escape = text[i] == '%' && i + 2 < text.size() && std::isxdigit(uint8_t(text[i + 1])) &&
                        std::isxdigit(uint8_t(text[i + 2]));
    plain += escape ? char(std::stoi(std::string(text.substr(i + 1, 2)), nullptr, 16)) : text[i];
    if (escape) i += 2;
  }
  return plain;
}

}  // namespace quennary
