#pragma once

#include "game/core/events.h"

namespace quennary {

/// Turns the own ship's crosshair steadily until it is stopped. No key is bound to these.
struct CrosshairCommandEvent {
  int dir = 0;  ///< -1 to the left, anything else to the right
  static constexpr Notice<CrosshairCommandEvent> TURNCROSSHAIR_COMMAND{"tccommand"},
      STOPCROSSHAIR_COMMAND{"stccommand"};
};

}  // namespace quennary
