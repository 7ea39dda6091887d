/*
 * Merges the connected controllers into one state, read afresh at each call. readGamepads() walks
 * through SDL's devices, opens controllers it meets for the first time and asks valueOf() for each
 * control. The names in kNames and the values in the state share their index, so the names have to
 * stay in the order of GamepadState::kControls.
 */
#include "platform/gamepads.h"

#include <SDL.h>

#include <cmath>

namespace quennary {
namespace {

/// SDL's names for GamepadState::kControls.
constexpr std::array<const char*, GamepadState::kControls.size()> kNames{"a",
                                                                         "b",
                                                                         "x",
                                                                         "y",
                                                                         "leftshoulder",
                                                                         "rightshoulder",
                                                                         "lefttrigger",
                                                                         "righttrigger",
                                                                         "back",
                                                                         "start",
                                                                         "leftstick",
                                                                         "rightstick",
                                                                         "dpup",
                                                                         "dpdown",
                                                                         "dpleft",
                                                                         "dpright",
                                                                         "guide",
                                                                         "touchpad",
                                                                         "misc1",
                                                                         "leftx",
                                                                         "lefty",
                                                                         "rightx",
                                                                         "righty"};

float valueOf(SDL_GameController* pad, const char* name) {
  const SDL_GameControllerAxis axis = SDL_GameControllerGetAxisFromString(name);
  // Axes run from -32768 to 32767, which gives -1 up to just below 1; a trigger at 16384 becomes
  // 0.5. A name that is no axis is taken for a button, with 0 or 1.
  if (axis != SDL_CONTROLLER_AXIS_INVALID) return float(SDL_GameControllerGetAxis(pad, axis)) / 32768;
  return SDL_GameControllerGetButton(pad, SDL_GameControllerGetButtonFromString(name));
}

}  // namespace

GamepadState readGamepads() {
  // Only the first call starts SDL's part for controllers. If that fails, it isn't tried again,
  // and the state comes back with nothing found.
  static const bool started = SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0;
  GamepadState state;
  for (int device = 0; started && device < SDL_NumJoysticks(); ++device) {
    state.found = true;
    // A device's index may change as others come and go, so a pad that is already open is looked
    // up by its instance.
    SDL_GameController* pad = SDL_GameControllerFromInstanceID(SDL_JoystickGetDeviceInstanceID(device));
    if (!pad && SDL_IsGameController(device)) pad = SDL_GameControllerOpen(device);
    if (!pad) continue;
    state.known = true;
    // Compared without the sign, so a stick at -0.8 on one pad beats 0.3 on another. On a tie the
    // earlier pad's value stays.
    for (size_t i = 0; i < kNames.size(); ++i)
      if (const float value = valueOf(pad, kNames[i]); std::abs(value) > std::abs(state.values[i]))
        state.values[i] = value;
  }
  return state;
}

}  // namespace quennary
