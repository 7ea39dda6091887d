#pragma once

#include <functional>
#include <vector>

#include "display/geometry.h"

namespace quennary {

class DActionSlot;
class Entity;
class Player;
class Scope;
class TutorialUIArrowGpu;

/// Calls back whenever a new own ship has its weapons.
void whenShipReady(Scope& scope, std::function<void(Player&)> ready);
/// Calls back when the flight ends by docking, death or a lost connection. The server then forgets all
/// cooldowns, while it keeps them through a jump.
void whenFlightEnds(Scope& scope, std::function<void()> ended);
/// How much of its active ammunition a slot has; 0 without a slot.
int ammoOf(const DActionSlot* slot);

/// Where it is seen with its name.
Rect placeOnScreen(const Entity& entity);
/// Where the own ship, those of pirates and practice targets are seen with their names. Hints keep clear of
/// them.
std::vector<Rect> shipsOnScreen();
/// For hints at menus in the world, which lie below the HUD.
void keepClearOfHud(TutorialUIArrowGpu& arrow);

// The tutorial uncovers the controls one by one.
/// Boosters, repair kit and bombs appear with the first fight.
bool hasFoughtFirstFight();
/// The mining laser appears with the lesson on mining.
bool hasReachedMining();

}  // namespace quennary
