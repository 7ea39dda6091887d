#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace quennary {

/// An amount of one of the two currencies.
struct Price {
  enum Currency { SOLAR = 0, CREDITS = 1 };  ///< as the server numbers them

  Currency currency = SOLAR;
  int64_t amount = 0;

  static Price solar(int64_t count) { return {SOLAR, count}; }
  static Price credits(int64_t count) { return {CREDITS, count}; }
  /// An entry of the server's price list, `times` over. None when it has no such entry: then nothing may be
  /// offered.
  static std::optional<Price> byName(std::string_view name, int64_t times = 1);

  /// What the player lacks to pay it; 0 when the balance covers it.
  int64_t missing() const;
};

}  // namespace quennary
