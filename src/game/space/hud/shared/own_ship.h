#pragma once

#include <functional>

namespace quennary {

class DActionSlot;
class Player;
class Scope;

/// Calls back whenever a new own ship has its weapons.
void whenShipReady(Scope& scope, std::function<void(Player&)> ready);
/// Calls back when the flight ends by docking or death. The server then forgets all cooldowns, while it keeps
/// them through a jump and for the next login.
void whenFlightEnds(Scope& scope, std::function<void()> ended);
/// How much of its active ammunition a slot has; 0 without a slot.
int ammoOf(const DActionSlot* slot);

// The tutorial uncovers the controls one by one.
/// Boosters, repair kit and bombs appear with the first fight.
bool hasFoughtFirstFight();
/// The mining laser appears with the lesson on mining.
bool hasReachedMining();

}  // namespace quennary
