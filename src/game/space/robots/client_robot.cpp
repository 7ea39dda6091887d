/*
 * Carries one drone from its ship's position through its work and back home. Each update() settles
 * how visible it is, then moves it part of the way to the place its tactic names, or along the way
 * home once stopWorking() has been called. When the ship ends, ship_ becomes null and the tactic
 * is left alone from then on, because it reads the ship without a test.
 */
#include "game/space/robots/client_robot.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/space/ships/space_ship.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kGrowSeconds = 0.5, kHomeSeconds = 1, kHomeScale = 0.3;
constexpr float kViewRadius = 200;                // its hull and most of its beam
constexpr double kBlinkSpeed = std::numbers::pi;  // a second down and a second up

}  // namespace

// The display reads this->robot, since the parameter of that name has been moved from by then. The
// tactic is made in the body because it needs the finished kind and position.
ClientRobot::ClientRobot(SpaceShip& ship, Robot robot, std::optional<Duration> stays)
    : robot(std::move(robot)),
      position(ship.position),
      display(make<ClientEntityDisplay>(ship.engine(), RobotType::of(this->robot))),
      engine_(ship.engine()),
      ship_(&ship),
      stays_(stays) {
  tactic = makeTactic(*this);
  display->setScale(0);
  Global::world->scene.addGameSprite(display, "overlay");
  ship.ended.connect(scope_, [this] {
    ship_ = nullptr;
    stopWorking();
  });
  stay();
}

ClientRobot::~ClientRobot() { display->removeFromParent(); }

void ClientRobot::stay() {
  staying_.reset();
  if (stays_) engine_.clock.after(staying_, *stays_, [this] { stopWorking(); });
}

void ClientRobot::stopWorking() {
  if (homeFrom_) return;
  homeFrom_ = position;
  tweenBackPosition_ = 0;
  // Stops a growth still under way, which would pull the scale against the shrinking below.
  moving_.reset();
  engine_.motion.tween(moving_, kHomeSeconds).to(tweenBackPosition_, 1).then([this] { finished_ = true; });
  engine_.motion.tween(moving_, display, 0.8).to("scale", kHomeScale).delay(0.1).ease(Ease::quadIn);
}

void ClientRobot::doAction(RobotAction action, const RobotActionData& data) {
  if (ship_ && tactic->doAction(action, data)) ++actionsDone;
}

void ClientRobot::showPresence() {
  const Presence& presence = ship_->presence();
  const bool out = ship_->isReady() || ship_->isInvincible();
  // Acts only when the ship appears or disappears. homeFrom_ is tested first, so that a drone on
  // its way home keeps the tweens in moving_.
  if (!homeFrom_ && std::exchange(grown_, out) != out) {
    moving_.reset();
    if (out)
      engine_.motion.tween(moving_, display, kGrowSeconds).to("scale", 1);
    else
      display->setScale(0);
  }
  const double seconds = std::chrono::duration<double>(engine_.clock.now()).count();
  // Swings between 0.2 and 1, as the sine runs from -1 to 1.
  const float battery = robot.isBatteryLow() ? float(0.6 + 0.4 * std::sin(seconds * kBlinkSpeed)) : 1;
  // It comes into sight as gradually as its ship does.
  const float seen = std::min(presence.alpha, ship_->display().shownAlpha());
  display->alpha = out ? seen * battery * (ship_->isInvincible() ? 0.5f : 1) : 0;
  display->blend = presence.cloaked ? Blend::screen : Blend::inherit;
  display->visible = inView_ && display->alpha > 0;
}

void ClientRobot::update(bool slow) {
  if (!ship_) return;  // it shrinks where it is
  if (slow) {
    const Point corner = position.toPoint() - Point{kViewRadius, kViewRadius};
    inView_ = Global::world->camera.isInside({corner.x, corner.y, 2 * kViewRadius, 2 * kViewRadius});
  }
  showPresence();
  if (homeFrom_) {
    // Aims at where the ship is now, so the drone also gets home to a moving ship. At 0.5 it is
    // halfway between the two.
    position = *homeFrom_ + (ship_->position - *homeFrom_) * tweenBackPosition_;
  } else {
    tactic->update(slow);
    // With a speed of 0.04 and 100 units to go, a visible drone moves 4 in this frame. A hidden
    // one jumps the whole way, and so is already in its place when it comes into sight.
    const Vector2D step =
        (tactic->targetPosition - position) * (display->visible ? tactic->positionSpeed : 1);
    position += step;
    rotation_ = tactic->targetRotation.value_or(step.toRotation());
  }
  if (display->visible) display->place(position, rotation_);
}

}  // namespace quennary
