#include "game/space/hud/pads/ship_pads.h"

#include <algorithm>

#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/space/hud/pads/pad_host.h"
#include "game/space/ships/player.h"

namespace quennary {
namespace {

constexpr float kPadSize = 100;

/// None while there is no ship, or something else flies it.
Player* steerableShip() {
  Player* const ship = Global::getPlayer();
  return ship && !ship->onAutopilot ? ship : nullptr;
}

}  // namespace

NavigationPad::NavigationPad(UINavigationPad& host) : DirectionalPad(kPadSize), host_(host) {
  enable();
  Global::keyboard->lockChanged.connect(scope_, [this](bool locked) {
    if (locked)
      disable();
    else
      enable();
  });
}

void NavigationPad::init() { setSteps(FrameAngle::kFrames); }

void NavigationPad::disable() {
  DirectionalPad::disable();
  host_.update({});
}

void NavigationPad::onStart(int step, Point stick) {
  Player* const ship = steerableShip();
  if (!ship) return;
  host_.update(stick);
  host_.start();
  ship->steer(std::max(0, step - 1));
  ship->movement().setSpeed(speed_);
  ship->movement().moveForward();
  ship->moved();
}

void NavigationPad::onChangeAngle(Point stick) {
  host_.update(stick);
  if (Player* const ship = steerableShip()) ship->movement().setSpeed(speed_);
}

void NavigationPad::onChangeStep(int step) {
  if (Player* const ship = steerableShip()) ship->steer(step - 1);
}

void NavigationPad::onExit() {
  host_.update({});
  host_.end();
  if (Player* const ship = steerableShip()) ship->movement().stop();
}

FireDirectionPad::FireDirectionPad(UINavigationPad& host) : DirectionalPad(kPadSize), host_(host) {}

void FireDirectionPad::init() {
  setSteps(ShipCrosshair::STEPS);
  WeaponController& weapons = Global::getPlayer()->weapons;
  ship_.reset();
  weapons.autofireEnabled.connect(ship_, [this](const WeaponFireEvent&) { enable(); });
  weapons.autofireDisabled.connect(ship_, [this](const WeaponFireEvent&) { disable(); });
  if (weapons.currentAutoFireType() == WeaponSlot::NONE)
    disable();
  else
    enable();
}

void FireDirectionPad::enable() {
  DirectionalPad::enable();
  host_.enableSteering();
}

void FireDirectionPad::disable() {
  DirectionalPad::disable();
  host_.disableSteering();
  host_.update({});
}

void FireDirectionPad::onInactive() {
  if (Player* const ship = Global::getPlayer()) ship->notify("notify.activate_weapon");
}

void FireDirectionPad::onStart(int step, Point stick) {
  const Player* const ship = Global::getPlayer();
  if (!ship) return;
  host_.update(stick);
  host_.start();
  if (step < 0)
    ship->crosshair().show();
  else
    ship->crosshair().show(step);
}

void FireDirectionPad::onChangeAngle(Point stick) { host_.update(stick); }

void FireDirectionPad::onChangeStep(int step) {
  if (const Player* const ship = Global::getPlayer()) ship->crosshair().setRotation(step);
}

void FireDirectionPad::onExit() {
  host_.update({});
  host_.end();
  if (const Player* const ship = Global::getPlayer()) ship->crosshair().hide();
}

}  // namespace quennary
