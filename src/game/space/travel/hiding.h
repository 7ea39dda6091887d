#pragma once

#include <vector>

#include "base/scope.h"
#include "game/core/vector2d.h"

namespace quennary {

class GameWorld;
class Player;
class SpaceShip;

/// Who is off the radar. Another pilot in a hiding spot has no marker; the own marker is dimmed there, and
/// when the own radio jammer has an enemy to fool, and the player is told. Cloaks, mists and enemy jammers
/// are part of each ship's Presence.
class Hiding {
 public:
  explicit Hiding(GameWorld& world);

 private:
  void setNextPosition(SpaceShip& ship);
  bool isInSpot(const SpaceShip& ship) const;
  bool jamsEnemies(const Player& ship) const;

  GameWorld& world_;
  std::vector<Vector2D> spots_;
  Scope scope_;
};

}  // namespace quennary
