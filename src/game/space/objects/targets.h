#pragma once

#include "game/space/ships/space_ship.h"

namespace quennary {

/// A pulsing beacon to practise on. The own ship fires at it as at empty space, and each shot that the server
/// reports as missed becomes a hit that only this client knows of.
class TargetDummy final : public Entity {
 public:
  static constexpr int dmgPerHit = kDummyDamage;

  TargetDummy(Engine& engine, Value data);
  /// Takes the "onSetTargetMissed" of one of the own ship's shots.
  void onShoot(const Value& report);
};

/// A faction's station in a match. It can be attacked, and stays as a wreck when its shield is gone.
class PvPStation final : public SpaceShip {
 public:
  PvPStation(Engine& engine, Value data);
  void setShield(int shield) override;
};

}  // namespace quennary
