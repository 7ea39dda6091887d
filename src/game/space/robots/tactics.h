#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "base/scope.h"
#include "game/core/vector2d.h"

namespace quennary {

class ClientRobot;
class IEffect;
class SpaceShip;

enum class RobotAction { repair = 1, mine, catchXP, catchProjectile, target };

/// Each action reads only its own fields.
struct RobotActionData {
  Vector2D pos = {};                    ///< catchXP: where the reward lands
  std::string text = {};                ///< catchXP: its amount
  IEffect* effect = nullptr;            ///< catchProjectile: the shot
  std::function<void()> dispatch = {};  ///< catchProjectile: called when the drone has reached it
  double rotation = 0;                  ///< target: degrees
};

/// Says in each frame where a drone wants to be and where it looks, and plays the show of its kind. All of it
/// is decoration: each drone has its own random orbit, and the server hears nothing of it. The base circles
/// the ship.
class BaseClientEntityTactic {
 public:
  explicit BaseClientEntityTactic(ClientRobot& drone, double speed = 0.02);
  virtual ~BaseClientEntityTactic() = default;

  virtual void update(bool slow);
  /// False for an action that means nothing to its kind.
  virtual bool doAction(RobotAction, const RobotActionData&) { return false; }

  Vector2D targetPosition;
  std::optional<double> targetRotation;  ///< radians; none to look along its motion
  double positionSpeed;                  ///< the part of the way that the drone covers in a frame
  bool active = false;                   ///< a guard is busy with a projectile

 protected:
  /// How the centre of an orbit trails the ship. The orbit narrows as the centre falls behind.
  struct Drag {
    double distance, nearFactor, farFactor, wobble, wobbleByDistance;
  };

  SpaceShip& ship() const;
  double wobble() const;
  void orbit(Vector2D centre);
  void dragAnchor(const Drag& drag);
  void lookAt(Vector2D place);

  ClientRobot& drone_;
  Vector2D delayPosition_;
  double minDist_ = 190, distRange_ = 40;
  double orbitDivisor_, wobbleDivisor_, phase_;  // milliseconds
  Scope timer_;

 private:
  double time() const;
};

std::unique_ptr<BaseClientEntityTactic> makeTactic(ClientRobot& drone);

}  // namespace quennary
