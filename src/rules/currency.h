#pragma once

namespace quennary {

/// The two kinds of money, with the numbers that price lists give them in their field "currency".
enum class Currency { solar = 0, credits = 1 };

constexpr Currency currencyOf(long long id) { return id == 0 ? Currency::solar : Currency::credits; }

/// The key under which a player's record and the player information hold the balance.
constexpr const char* balanceKey(Currency currency) {
  return currency == Currency::solar ? "solar" : "credits";
}

}  // namespace quennary
