#pragma once

#include "game/player/ship_object.h"

namespace quennary {

class BasePlayer;
class GpuStationController;
class StationData;

/// What one page of the hangar is about: an owned ship, and the objects through which its entry and its slot
/// cells read and act. The ship is a view of the player's record, so it is always up to date.
struct HangarShipData {
  ShipObject shipData;
  BasePlayer& player;
  StationData& model;
  GpuStationController& controller;
};

}  // namespace quennary
