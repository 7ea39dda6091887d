#pragma once

#include "game/core/dispatcher.h"

namespace quennary {

/// What the alert's model asks of windows, beside FactionAlertEvent.
struct AlertCue {
  /// A battle fleet's alert has ended, which means that the fleet is there. The alert is still known.
  static constexpr Notice<AlertCue> FLEET_ARRIVED{"FLEET_ARRIVED"};
};

}  // namespace quennary
