#pragma once

#include <string>

#include "rules/sectors.h"

namespace quennary {

class Entity;
class Sector;

/// The player with the ship that he flies or, while there is none in space, will fly next.
Visitor ownVisitor();
Visitor visitorOf(const Entity& ship);

/// Whether the player's ship may fly into the sector, by the rules of sectors.
bool mayEnter(const Sector& sector);
/// Tells the player why not.
std::string textOf(SectorRefusal refusal);

}  // namespace quennary
