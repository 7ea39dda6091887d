#pragma once

#include <cstring>
#include <type_traits>

namespace quennary {

/// A number as it lies in a message, highest byte first.
template <class Number>
Number loadBig(const char* from) {
  std::make_unsigned_t<Number> raw;
  std::memcpy(&raw, from, sizeof raw);
  if constexpr (sizeof raw == 2) raw = __builtin_bswap16(raw);
  if constexpr (sizeof raw == 4) raw = __builtin_bswap32(raw);
  if constexpr (sizeof raw == 8) raw = __builtin_bswap64(raw);
  return Number(raw);
}

}  // namespace quennary
