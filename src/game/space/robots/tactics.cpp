/*
 * Decides where drones fly and look, with one tactic for each kind of robot, picked by
 * makeTactic(). While a drone is out, its update() calls the tactic's update() and then acts on
 * the targetPosition, targetRotation and positionSpeed left there. doAction() plays a show or
 * switches to a mode that later updates follow. Circling goes through orbit(), often round
 * delayPosition_, a centre that trails the ship. ship() dereferences the drone's ship, so neither
 * call may be made once that is gone.
 */
#include "game/space/robots/tactics.h"

#include "display/engine.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/space/effects/pieces/effect_gpu.h"
#include "game/space/robots/client_entity_controller.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

// Picks the direction of an orbit, as a negative divisor runs the angle backwards, and the side on
// which a gun drone flies.
double randomSign() { return effectChance().real() > 0.5 ? -1 : 1; }

class RepairClientEntityTactic final : public BaseClientEntityTactic {
 public:
  explicit RepairClientEntityTactic(ClientRobot& drone) : BaseClientEntityTactic(drone, 0.06) {}

  void update(bool) override {
    dragAnchor({130, 0.02, 0.045, 10, 0.1});
    lookAt(ship().position);
  }
  bool doAction(RobotAction action, const RobotActionData&) override {
    if (action != RobotAction::repair) return false;
    drone_.display->displayLaser(ship());
    return true;
  }
};

/// Holds still while an experience reward lands on it, and passes that on to the bar.
class BrainClientEntityTactic final : public BaseClientEntityTactic {
 public:
  explicit BrainClientEntityTactic(ClientRobot& drone) : BaseClientEntityTactic(drone, 0.06) {}

  void update(bool) override {
    // targetPosition stays at the reward and targetRotation as it was, so the drone flies there
    // and waits until the timer lets it go.
    if (catching_) return;
    dragAnchor({130, 0.04, 0.09, 10, 0.1});
    lookAt(ship().position);
  }
  bool doAction(RobotAction action, const RobotActionData& data) override {
    if (action != RobotAction::catchXP) return false;
    catching_ = true;
    targetPosition = data.pos;
    clientEntities().sendExperience(data.pos, data.text);
    // A second reward within the two seconds gets its full time, since the timer of the first is
    // dropped.
    timer_.reset();
    Global::engine->clock.after(timer_, 2s, [this] { catching_ = false; });
    return true;
  }

 private:
  bool catching_ = false;
};

/// Stands between its ship and the nearest attacker, and dives at projectiles.
class GuardClientEntityTactic final : public BaseClientEntityTactic {
 public:
  explicit GuardClientEntityTactic(ClientRobot& drone) : BaseClientEntityTactic(drone, kSpeed) {
    // Replaces the base's divisor with a smaller, positive one, so guards circle faster and all in
    // the same direction. One turn takes 2 pi times the divisor in milliseconds, about 5.7 to 10.7
    // seconds.
    orbitDivisor_ = effectChance().real(900, 1700);
  }

  void update(bool slow) override {
    // A projectile comes before everything else, and attackers aren't looked for until the catch
    // has ended.
    if (catchEffect_) return chase();
    // The id tells a reference whose entity has gone from one that was never set, so the orbit's
    // centre is put back only once.
    if (attacker_.id() != -1 && !attacker_.get()) dropAttacker();
    if (slow) findAttacker();
    const Entity* const attacker = attacker_.get();
    if (!attacker) {
      targetRotation.reset();
      return dragAnchor({140, 0.03, 0.055, 5, 0.08});
    }
    Vector2D towards = attacker->position - ship().position;
    targetRotation = towards.toRotation();
    // Limits the distance to just outside the hull, on the line to the attacker. A ship 200 wide
    // gives 110, plus or minus the wobble.
    towards.truncate(ship().width() / 2.0 + 10 + wobble());
    targetPosition = ship().position + towards;
  }

  // Needs both the effect and the dispatch in the data, as neither is tested before use.
  bool doAction(RobotAction action, const RobotActionData& data) override {
    if (action != RobotAction::catchProjectile) return false;
    active = true;
    positionSpeed = 0.03;
    catchEffect_ = data.effect;
    catchFinishDispatch_ = data.dispatch;
    // If the shot ends first, the catch ends with it, so that chase() doesn't read an effect that
    // is gone. The dispatch isn't called then.
    catchEffect_->owner.ended.connect(timer_, [this] { endCatch(); });
    return true;
  }

 private:
  static constexpr double kSpeed = 0.07, kSight = 800, kReach = 20;

  void chase() {
    targetPosition = catchEffect_->position;
    // Growing by a tenth each frame from 0.03, the speed reaches 1 in the 37th frame. The chase
    // ends there at the latest, even if the shot has kept out of reach.
    positionSpeed = std::min(1.0, positionSpeed * 1.1);  // with more it would overshoot
    if (drone_.position.distanceTo(targetPosition) >= kReach && positionSpeed < 1) return;
    // Ending the catch first lets go of the effect, so a dispatch that ends the shot doesn't come
    // back into endCatch().
    endCatch();
    catchFinishDispatch_();
  }
  void endCatch() {
    catchEffect_ = nullptr;
    positionSpeed = kSpeed;
    timer_.reset();
    // The drone counts as busy for one more second after the catch.
    Global::engine->clock.after(timer_, 1s, [this] { active = false; });
  }

  void dropAttacker() {
    attacker_ = {};
    // The centre hasn't followed the ship while the guard faced an attacker, so it is put back on
    // the ship before the orbit resumes.
    delayPosition_ = ship().position;
  }
  // Keeps the present attacker while it exists within 800 units, and changes only to a nearer one.
  // The attacks come from the own player's targeter, so without that player no new attacker is
  // found.
  void findAttacker() {
    if (attacker_.get() && attacker_.position().distanceTo(ship().position) > kSight) dropAttacker();
    const Player* const own = Global::getPlayer();
    if (!own) return;
    const auto attackers = own->targeter.attackMap.find(ship().getId());
    if (attackers == own->targeter.attackMap.end()) return;
    for (const auto& [id, when] : attackers->second) {
      const SpaceShip* const other = Global::world->entities.getSpaceShip(id);
      // Measured again for each candidate, because attacker_ may just have changed. Of two
      // attackers at 500 and 300 units the one at 300 wins in either order.
      const double nearest = attacker_.get() ? attacker_.position().distanceTo(ship().position) : kSight;
      if (other && other != &ship() && other->position.distanceTo(ship().position) < nearest)
        attacker_ = EntityRef(id);
    }
  }

  EntityRef attacker_;
  IEffect* catchEffect_ = nullptr;
  std::function<void()> catchFinishDispatch_;
};

/// Hovers behind its ship, and spreads into a wide ring that creeps towards the rock while the ship mines.
class MineClientEntityTactic final : public BaseClientEntityTactic {
 public:
  explicit MineClientEntityTactic(ClientRobot& drone) : BaseClientEntityTactic(drone, 0.05) {
    minDist_ = distRange_ = 10;
  }

  void update(bool) override {
    const Entity* const rock = miningTarget();
    // Starts the tweens only when mining begins or ends. The reset drops those of the opposite
    // change, which might still be running on the same two distances.
    if (mining_ != (rock != nullptr)) {
      mining_ = !mining_;
      timer_.reset();
      Global::engine->motion.tween(timer_, 0.5).to(minDist_, rock ? 140 : 10).to(distRange_, rock ? 50 : 10);
    }
    // While mining, the pull is measured from the drone and not from the centre. At 200 units from
    // the rock the centre moves 10 in a frame, and within 150 it rests. Without a rock it follows
    // the ship only when more than 150 behind.
    const Vector2D pull = rock ? rock->position - drone_.position : ship().position - delayPosition_;
    if (pull.length() > 150) delayPosition_ += pull * 0.05;
    lookAt(rock ? rock->position : ship().position);
    orbit(delayPosition_);
  }
  bool doAction(RobotAction action, const RobotActionData&) override {
    // Without an asteroid as target there is no beam, and the false keeps the action from being
    // counted.
    const Entity* const rock = action == RobotAction::mine ? miningTarget() : nullptr;
    if (rock) drone_.display->displayLaser(*rock);
    return rock != nullptr;
  }

 private:
  const Entity* miningTarget() const {
    const Entity* const target = ship().isPlayer()
                                     ? static_cast<Player&>(ship()).targeter.getTarget()
                                     : Global::world->entities.getEntity(ship().currentTargetID);
    return target && target->is(EntityKind::asteroid) ? target : nullptr;
  }

  bool mining_ = false;
};

/// Flies beside its ship, and looks where that shoots.
class GunClientEntityTactic final : public BaseClientEntityTactic {
 public:
  explicit GunClientEntityTactic(ClientRobot& drone) : BaseClientEntityTactic(drone, 0.04) { minDist_ = 110; }

  void update(bool) override {
    if (ship().isPlayer()) followAim(ship().display().crosshair());
    distRange_ = ship().moving() ? 20 : 6;
    if (!ship().moving()) return orbit(ship().position);
    // Beside a moving ship the drone holds an angle of 72 to 108 degrees from the heading, on the
    // side drawn for it, and 90 to 130 units away.
    targetPosition =
        ship().position + Vector2D::rotToHeading(ship().rotation() + side_) * (minDist_ + wobble());
  }
  bool doAction(RobotAction action, const RobotActionData& data) override {
    if (action != RobotAction::target) return false;
    if (ship().isPlayer()) return true;  // it follows the crosshair already
    targetRotation = data.rotation * MathUtils::DEG_TO_RAD;
    // Each shot renews the 1.5 seconds. After the last one the drone looks along its motion again.
    timer_.reset();
    Global::engine->clock.after(timer_, 1500ms, [this] { targetRotation.reset(); });
    return true;
  }

 private:
  void followAim(const ShipCrosshair& aim) {
    if (!aim.active()) return targetRotation.reset();
    // Looks at the point aimed at and not just in the ship's direction, so the drones on both
    // sides turn towards the same spot.
    lookAt(ship().position +
           Vector2D::rotToHeading(aim.currentRotation() * MathUtils::DEG_TO_RAD) * aim.currentOptRange());
  }

  const double side_ = effectChance().real(0.4, 0.6) * std::numbers::pi * randomSign();
};

}  // namespace

// orbitDivisor_ must stay declared before phase_, which is computed from it. One turn of the base
// orbit takes about 12.6 to 15.7 seconds.
BaseClientEntityTactic::BaseClientEntityTactic(ClientRobot& drone, double speed)
    : targetPosition(drone.position),
      positionSpeed(speed),
      drone_(drone),
      delayPosition_(drone.position),
      orbitDivisor_(effectChance().real(2000, 2500) * randomSign()),
      wobbleDivisor_(effectChance().real(200, 300)),
      // Anywhere on the orbit, so that the drones of one ship don't start in a heap.
      phase_(effectChance().real() * std::abs(orbitDivisor_) * 2 * std::numbers::pi) {}

SpaceShip& BaseClientEntityTactic::ship() const { return *drone_.targetEntity(); }

double BaseClientEntityTactic::time() const {
  return phase_ + std::chrono::duration<double, std::milli>(Global::engine->clock.now()).count();
}

// Runs between minus and plus distRange_, so an orbit's radius varies by that much around
// minDist_.
double BaseClientEntityTactic::wobble() const { return std::sin(time() / wobbleDivisor_) * distRange_; }

void BaseClientEntityTactic::orbit(Vector2D centre) {
  const double angle = time() / orbitDivisor_;
  targetPosition = centre + Vector2D{std::sin(angle), std::cos(angle)} * (minDist_ + wobble());
}

// Both the step and the radius use the gap from before the centre moves. With the repair robot's
// values and a gap of 100, the centre moves 4.5, minDist_ becomes 30 and distRange_ 13. The radius
// never falls below 10 before the wobble, however far the ship has run ahead.
void BaseClientEntityTactic::dragAnchor(const Drag& drag) {
  const Vector2D gap = ship().position - delayPosition_;
  delayPosition_ += gap * (gap.length() < 70 ? drag.nearFactor : drag.farFactor);
  minDist_ = std::max(10.0, drag.distance - gap.length());
  distRange_ = drag.wobble + minDist_ * drag.wobbleByDistance;
  orbit(delayPosition_);
}

void BaseClientEntityTactic::lookAt(Vector2D place) {
  targetRotation = (place - drone_.position).toRotation();
}

void BaseClientEntityTactic::update(bool) {
  orbit(ship().position);
  lookAt(ship().position);
}

// Reads the drone's kind and position, so both must be set before. A robot of no known kind gets
// the base tactic.
std::unique_ptr<BaseClientEntityTactic> makeTactic(ClientRobot& drone) {
  switch (drone.kind()) {
    case RobotKind::repair:
      return std::make_unique<RepairClientEntityTactic>(drone);
    case RobotKind::brain:
      return std::make_unique<BrainClientEntityTactic>(drone);
    case RobotKind::guard:
      return std::make_unique<GuardClientEntityTactic>(drone);
    case RobotKind::mining:
      return std::make_unique<MineClientEntityTactic>(drone);
    case RobotKind::gun:
      return std::make_unique<GunClientEntityTactic>(drone);
    case RobotKind::none:
      break;
  }
  return std::make_unique<BaseClientEntityTactic>(drone);
}

}  // namespace quennary
