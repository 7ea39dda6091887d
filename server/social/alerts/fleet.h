#pragma once

#include "server/game/game.h"

// The battle fleet that arrives when its alert ends: pirates, or one of the factions. No faction wins it, but
// the pilots who beat it.
namespace quennary::server {

void sendFleet(Game& game, Sector& sector, const Value& alert);
/// Rewards its enemies in the sector when the last of its ships is destroyed.
void countFleetLoss(Game& game, const Destroyed& event);
/// Takes away the fleets whose time is up.
void withdrawFleets(Game& game, int64_t now);

}  // namespace quennary::server
