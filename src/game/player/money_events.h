#pragma once

#include <cstdint>
#include <vector>

#include "game/core/dispatcher.h"

namespace quennary {

class ShopOffer;

/// The player has gained or spent money. Not raised for the balance that a login brings.
struct BalanceChangeEvent {
  int64_t difference = 0;
  static constexpr Notice<BalanceChangeEvent> SOLAR{"solar"}, CREDITS{"credits"};
};

/// The player has asked for the keys that a lock box still needs.
struct MissingKeysEvent {
  std::vector<const ShopOffer*> offers;  ///< one for each kind of key
  static constexpr Notice<MissingKeysEvent> BOUGHT{"bought"};
};

}  // namespace quennary
