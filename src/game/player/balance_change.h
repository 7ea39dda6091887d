#pragma once

#include <cstdint>

#include "game/core/dispatcher.h"

namespace quennary {

/// The player has gained or spent money. Not raised for the balance that a login brings.
struct BalanceChangeEvent {
  int64_t difference = 0;
  static constexpr Notice<BalanceChangeEvent> SOLAR{"solar"}, CREDITS{"credits"};
};

}  // namespace quennary
