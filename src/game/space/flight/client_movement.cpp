#include "game/space/flight/client_movement.h"

#include <algorithm>
#include <cmath>

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/space/ships/space_ship.h"
#include "game/space/world/sector.h"

namespace quennary {
namespace {

constexpr Duration kPeriod = 200ms;
constexpr double kLeastLead = 200, kFullLead = 400;  // milliseconds that a point lies ahead
constexpr double kLongestLead = 10'000;              // for a ship that was slowed to almost nothing
constexpr double kAcceleration = 0.7;                // in a frame, at full speed
constexpr double kOwnGlide = 0.85;                   // what a frame without thrust leaves of the velocity
constexpr double kSmallestStep = 0.01, kSmallestChange = 10;

Vector2D inSector(Vector2D place) {
  return {std::clamp(place.x, 1.0, Sector::SECTOR_WIDTH - 1.0),
          std::clamp(place.y, 1.0, Sector::SECTOR_HEIGHT - 1.0)};
}

}  // namespace

double ClientMovement::fastest() const { return ship_.serverSpeed() / kFramesPerSecond * speed_; }

void ClientMovement::steerTo(int frame, bool animate) {
  frame_ = frame;
  heading_ = Vector2D::rotToHeading(FrameAngle::frameToRad(frame));
  if (animate)
    ship_.display().turnTo(frame);
  else
    ship_.display().setFrame(frame);
}

void ClientMovement::setSpeed(double part, double barrier) {
  if (part != speed_) speed_ = part < barrier ? barrier : 1;
}

void ClientMovement::moveForward(double distance) {
  glide_.reset();
  limited_ = distance >= 0;
  left_ = distance;
  stopsNext_ = false;
  if (!std::exchange(thrust_, true)) begin();
  if (!std::exchange(moving_, true)) ship_.onStartMoving();
}

void ClientMovement::begin() {
  send(false);
  ticks_.reset();
  engine_.clock.every(ticks_, kPeriod, [this] { tick(); });
}

void ClientMovement::tick() {
  ticked_ = true;
  if (blocked_) return;
  if (std::exchange(stopsNext_, false))
    stop();
  else
    send(false);
}

void ClientMovement::rest() {
  thrust_ = limited_ = ticked_ = false;
  ticks_.reset();
  setSpeed(0);
}

void ClientMovement::stop() {
  // Short taps fly for a moment too, and the server hears of a start before it hears of the end.
  if (!ticked_) {
    stopsNext_ = true;
    return;
  }
  thrust_ = limited_ = false;
  send(true);
  rest();
  if (!std::exchange(moving_, false)) return;
  ship_.onStopMoving();
  // Frames count half for the server.
  Global::requests->changeAngle(int(std::floor(frame_ / 2.0 + 0.5)));
}

void ClientMovement::block(bool blocked) {
  blocked_ = blocked;
  rest();
  glide_.reset();
  stopsNext_ = false;
  if (std::exchange(moving_, false)) ship_.onStopMoving();
}

void ClientMovement::forgetCourse() {
  glide_.reset();
  sent_ = 0;
}

void ClientMovement::update() {
  if (!thrust_) {
    velocity_ = {};
    return;
  }
  velocity_ += heading_ * (kAcceleration * speed_);
  velocity_.truncate(fastest());
  if (velocity_.length() > kSmallestStep) ship_.position = inSector(ship_.position + velocity_);
  if (limited_ && (left_ -= velocity_.length()) <= 0) stop();
}

void ClientMovement::send(bool stops) {
  const double full = fastest(), part = full > 0 ? velocity_.length() / full : 0;
  const int lead = int(std::min(std::max(kLeastLead, kFullLead * part), kLongestLead));
  Vector2D place = stops ? glideEnd() : predicted(int(lead * kFramesPerSecond / 1000));
  if (stops && sent_ == 2) {
    // What was announced already lies further on: it goes there, or others would see it turn back.
    const Vector2D travel = last_ - lastButOne_, back = last_ - place;
    if (travel.dotOf(back) > 0) place = last_;
  }
  if (!stops && sent_ > 0 && place.distanceTo(last_) <= kSmallestChange) return;
  Global::requests->moveShipTo(int(place.x), int(place.y), Global::server->getServerTime() + lead, stops);
  lastButOne_ = std::exchange(last_, place);
  sent_ = std::min(2, sent_ + 1);
  if (!stops) return;
  glide_.reset();
  engine_.motion.tween(glide_, speed_ * 0.8)
      .to(ship_.position.x, place.x)
      .to(ship_.position.y, place.y)
      .ease(Ease::quadOut);
}

Vector2D ClientMovement::predicted(int frames) const {
  Vector2D place = ship_.position, velocity = velocity_;
  double left = left_;
  bool thrust = thrust_;
  for (int i = frames - 1; i >= 0; --i) {
    // Who steers changes course now and then, so the last part is not counted on.
    if (i > 0.4 * frames)
      velocity = thrust ? velocity + heading_ * (kAcceleration * speed_) : velocity * kOwnGlide;
    velocity.truncate(fastest());
    place += velocity;
    if (limited_ && (left -= velocity.length()) <= 0) thrust = false;
  }
  return inSector(place);
}

Vector2D ClientMovement::glideEnd() const {
  Vector2D place = ship_.position, velocity = velocity_;
  while (velocity.length() > kSmallestStep) {
    velocity *= kOwnGlide;
    place += velocity;
  }
  return inSector(place);
}

}  // namespace quennary
