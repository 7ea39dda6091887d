#pragma once

#include <string>

#include "base/value.h"
#include "game/core/dispatcher.h"

namespace quennary {

/// A step of a player that the makers of the game like to count: a side chosen, an account made safe. Whoever
/// sends such numbers listens, and nobody does unless the settings say so: some tell an email address.
struct UsageEvent {
  std::string step;
  Value values;
  static constexpr Notice<UsageEvent> DONE{"usage"};
};

}  // namespace quennary
