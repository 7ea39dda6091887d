#pragma once

#include <string>

#include "game/space/displays/ship_info_display.h"

namespace quennary {

class OutpostModel;

enum class OutpostCondition { standing, burning, construction, destroyed };

/// For small outposts a construction site counts before an empty shield; for all others it is the reverse.
OutpostCondition conditionOf(const OutpostModel& outpost);

/// The name of its art. Battlestars have a smaller form where the sector takes no ships above size 2. A level
/// without art of its own gets that of the nearest one.
std::string outpostArt(const OutpostModel& outpost, int level, int sectorMaxSize);
std::string outpostMarker(const OutpostModel& outpost);
ShipInfoDisplay::Words outpostPlate(const OutpostModel& outpost);

}  // namespace quennary
