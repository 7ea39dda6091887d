#pragma once

#include <string>

#include "game/player/ship_object.h"

namespace quennary {

class StationData;

/// One slot of an owned ship, as the hangar's cells and the fitting's cards show it: what it holds at this
/// moment, and whether the ship's class has opened it.
struct ShipSlot {
  /// For a kind of slot_kinds.h, and the place among the slots of that kind, from 0.
  ShipSlot(std::string_view kind, int index, const ShipObject& ship, const StationData& model);

  const std::string kind;
  const int index;
  const WeaponType device;  ///< a weapon, the repair device, a booster or a bomb
  const Robot robot;
  const int itemTypeId;  ///< of any of these or of a generator; 0 for an empty slot
  const int itemId;      ///< of the device's or the robot's record; a generator has none and gives its type
  const int amount;      ///< how many are loaded of a booster or bomb
  bool isLocked = false;
  int unlockLevel = 0;  ///< of the ship's class
};

}  // namespace quennary
