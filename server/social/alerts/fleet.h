#pragma once

#include "server/game/game.h"

// The battle fleet that arrives when its alert ends. Clients collect nothing for such an alert, so its reward
// is paid on the spot.
namespace quennary::server {

/// Gives an alert's reward, and returns the kinds of the key cards in it.
Value payAlertReward(Game& game, Player& player, const Value& reward);

void sendFleet(Game& game, Sector& sector, const Value& reward);
/// Pays the pilots in the sector when the last of its ships is destroyed.
void countFleetLoss(Game& game, const Destroyed& event);
/// Takes away the fleets whose time is up.
void withdrawFleets(Game& game, int64_t now);

}  // namespace quennary::server
