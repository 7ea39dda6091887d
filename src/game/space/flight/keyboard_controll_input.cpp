#include "game/space/flight/keyboard_controll_input.h"

#include "game/core/angles.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "platform/window.h"
#include "rules/combat.h"

namespace quennary {
namespace {

/// The directions are counted as headings are: right, backward, left, forward.
constexpr struct {
  char letter;
  Key arrow;
} kDirections[] = {{'D', Key::right}, {'S', Key::down}, {'A', Key::left}, {'W', Key::up}};
constexpr int kRight = 0, kBackward = 1, kLeft = 2, kForward = 3;
constexpr int kQuarter = FrameAngle::kFrames / 4, kEighth = FrameAngle::kFrames / 8;

constexpr struct {
  char key;
  Notice<InputCommandEvent> command;
  int slot;
} kWeaponKeys[] = {
    {'1', InputCommandEvent::SELECTWEAPON_COMMAND, WeaponSlot::WEAPON_ENERGY},
    {'2', InputCommandEvent::SELECTWEAPON_COMMAND, WeaponSlot::WEAPON_MISSILE},
    {'4', InputCommandEvent::SELECTWEAPON_COMMAND, WeaponSlot::DEVICE_MINING},
    {'3', InputCommandEvent::FIRE_SINGLE_COMMAND, WeaponSlot::DEVICE_REPAIRKIT},
    {'R', InputCommandEvent::FIRE_SINGLE_COMMAND, WeaponSlot::DEVICE_REPAIRKIT},
};

}  // namespace

void KeyboardControllInput::take(const KeyInput& key) {
  // Shortcuts of the system are no commands, but a key that is let go during one is let go.
  const bool shortcut = key.control || key.alt;
  for (int direction = kRight; direction <= kForward; ++direction) {
    if (int(key.key) != kDirections[direction].letter && key.key != kDirections[direction].arrow) continue;
    if (!key.down)
      release(direction);
    else if (!shortcut)
      press(direction);
  }
  if (shortcut) return;
  if (key.down && int(key.key) == 'F') switchWeaponCommand();
  for (const auto& weapon : kWeaponKeys)
    if (!key.down && int(key.key) == weapon.key) Global::dispatcher->dispatch(weapon.command, {weapon.slot});
}

bool KeyboardControllInput::isHeld(int direction) const { return (held_ >> (direction & 3) & 1) != 0; }

void KeyboardControllInput::press(int direction) {
  if (isHeld(direction)) return;
  held_ |= 1u << direction;
  steerCommand(direction * kQuarter + kEighth * (int(isHeld(direction + 1)) - int(isHeld(direction + 3))));
  moveCommand();
}

void KeyboardControllInput::release(int direction) {
  if (!isHeld(direction)) return;
  held_ &= ~(1u << direction);
  const bool vertical = direction == kForward || direction == kBackward;
  for (const int across : {vertical ? kLeft : kForward, vertical ? kRight : kBackward})
    if (isHeld(across)) steerCommand(across * kQuarter);
  if (held_ == 0) brakeCommand();
}

void KeyboardControllInput::reset() {
  held_ = 0;
  brakeCommand();
}

}  // namespace quennary
