#pragma once

#include "controls/layout_group.h"
#include "game/player/ship_object.h"

namespace quennary {

/// The slots of a ship in one line for each kind, with what is in them, how much is loaded, and the level
/// that opens those which are still locked.
std::shared_ptr<LayoutGroup> slotPanel(const ShipObject& ship);

}  // namespace quennary
