#include "game/space/flight/gamepad_steering.h"

#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/social/jobs/board/job_board.h"
#include "game/space/displays/ship_crosshair.h"
#include "game/space/ships/player.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr double kLeastStickSpeed = 0.5, kAimingDeflection = 0.4;

}  // namespace

GamepadSteering::GamepadSteering(Player& ship) : ship_(ship) {
  if (!Global::gamepad || !Global::gamepad->hasGamePad()) return;
  Global::gamepad->addLeftStickChangeListener(scope_, [this] { steer(); });
  Global::gamepad->addRightStickChangeListener(scope_, [this] { aim(); });
  Global::gamepad->addButtonTrigger(scope_, "left_button", [](bool pressed) {
    if (const auto board = Global::gpuUI->existing<UIGroupMissionSelect>(); pressed && board)
      board->hideGamepadOptions();
  });
}

void GamepadSteering::steer() {
  auto& movement = ship_.movement();
  const auto deflected = [&](double deflection) {
    const bool wanted = deflection > GamepadControllInput::DEADZONE_SENSITIVITY;
    if (wanted && !movement.isMoving()) ship_.thrust();  // at full speed
    movement.setSpeed(deflection, kLeastStickSpeed);
    if (!wanted && movement.isMoving()) movement.stop();
  };
  steering_.calculateRotationFrameChanges(
      Global::gamepad->getInputValue("stick_left_x"), Global::gamepad->getInputValue("stick_left_y"),
      [&](int step) { movement.steerTo(step - 1, false); }, deflected, FrameAngle::kFrames);
}

void GamepadSteering::aim() {
  ShipCrosshair& crosshair = ship_.crosshair();
  const auto deflected = [&](double deflection) {
    if (deflection < kAimingDeflection)
      crosshair.hide();
    else
      crosshair.show();
  };
  aiming_.calculateRotationFrameChanges(
      Global::gamepad->getInputValue("stick_right_x"), Global::gamepad->getInputValue("stick_right_y"),
      [&](int step) { crosshair.setRotation(step); }, deflected, ShipCrosshair::STEPS);
}

}  // namespace quennary
