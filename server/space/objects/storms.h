#pragma once

#include "server/game/events.h"
#include "server/game/feature.h"

// Storms visit the sectors that have a storm material, one after another. While one blows, eyes appear that
// hurt whoever comes close, and each leaves an asteroid of that material. The feature `areas` calls all this.
namespace quennary::server {

class Sector;
struct Entity;

/// One of the asteroids that the storm has left in that sector, with ore in it; null without one.
const Entity* findStormRock(Game& game, const Sector& sector);

void moveStorms(Game& game, int64_t now);
void showStormEye(Game& game, const SectorEntered& event);
bool reportStormEye(Call& call);
Value stormCommand(CommandCall& call);

}  // namespace quennary::server
