#pragma once

#include <functional>
#include <unordered_map>

#include "base/clock.h"
#include "game/space/world/entity.h"

namespace quennary {

class Player;

/// Chooses what the own ship's active weapon fires at, and drives the server's autofire. While the crosshair
/// is shown it looks in every frame for the nearest entity in the fan: that is a hit target and wears the
/// mark. One just outside is a miss target, which the shots fly past. With neither, the ship fires into open
/// space.
class Targeter {
 public:
  explicit Targeter(Player& ship);

  /// The crosshair calls these. A press fires for at least 300 ms.
  void startFire();
  void stopFire();
  /// At once, and the server is told in any case.
  void forceStop();
  bool fireEnabled() const { return fireEnabled_; }
  /// A frame of the world; `slow` once in half a second.
  void update(bool slow);

  /// Whether the active weapon repairs, and so aims at the own side.
  bool friendlyWeapon() const;

  Entity* getTarget() const;
  bool hasTarget() const { return getTarget() != nullptr; }
  bool isTarget(const Entity& entity) const { return entity.getId() == target_; }
  bool setTarget(Entity& entity, bool miss = false);
  void unsetTarget();
  /// Drops the target if it is this entity.
  void forget(int id);
  /// After a change of weapon: the next frame aims anew.
  void resetWeaponType();

  /// Picks the entity of these kinds that is nearest to a point of the screen. With `clicked` it only reports
  /// what could be opened there and changes no target. False for nothing, and for a drop box.
  bool targetNearest(Point screen, EntityKind kinds, const std::function<void(Entity&)>& clicked = {});
  /// The drop box, pilot or station that targetNearest() picked last.
  Entity* getEntity() const;

  /// For each target, when each of its attackers last acted on it; kept for ten seconds.
  std::unordered_map<int, std::unordered_map<int, Duration>> attackMap;

 private:
  /// What is in the fan, what the shots pass closely, what the player points at on the screen, even if
  /// it is too far away or only a gun could hit it, and what a turn of the fan would reach.
  enum class Aim : uint8_t { hit, miss, pointedAt, inReach };

  bool mayAim();
  bool isCandidate(Entity& entity, bool mines) const;
  Entity* nearest(Aim aim) const;
  void tellWhyNothingIsHit();
  void fireFreely();
  void startFreeShots();
  void endFire();
  void listen();

  Player& ship_;
  int target_ = -1, context_ = -1;
  int aimedAt_ = -1, vainLooks_ = 0;  // how often in a row that couldn't be hit
  bool miss_ = false, fireEnabled_ = false, autofireStarted_ = false;
  bool knowsRange_ = false;  // of the weapon, since the press
  Scope hold_, freeShots_;
};

}  // namespace quennary
