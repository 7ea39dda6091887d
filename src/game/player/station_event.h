#pragma once

#include "base/value.h"
#include "game/core/dispatcher.h"

namespace quennary {

/// What the client's event bus would tell of the station's work to those who don't know the station's model.
/// The names are reserved: the station's own notices have done so far.
struct StationEvent {
  Value data;

  /// The data has the "item_type_id".
  static constexpr Notice<StationEvent> ITEM_TURBO_UPGRADE{"ITEM_TURBO_UPGRADE"};
  static constexpr Notice<StationEvent> REFINING_COMPLETE{"onRefiningComplete"};
  static constexpr Notice<StationEvent> PRODUCTION_COMPLETE{"onProductionComplete"};
};

}  // namespace quennary
