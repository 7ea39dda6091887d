#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "rules/currency.h"

namespace quennary {

/// An amount of one of the two currencies.
struct Price {
  Currency currency = Currency::solar;
  int64_t amount = 0;

  static Price solar(int64_t count) { return {Currency::solar, count}; }
  static Price credits(int64_t count) { return {Currency::credits, count}; }
  /// An entry of the server's price list, `times` over. None when it has no such entry: then nothing may be
  /// offered.
  static std::optional<Price> byName(std::string_view name, int64_t times = 1);

  /// What the player lacks to pay it; 0 when the balance covers it.
  int64_t missing() const;
};

}  // namespace quennary
