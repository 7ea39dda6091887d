#include "platform/gamepads.h"

// In gamepads.js.
extern "C" int web_gamepads_read(float* buttons, float* axes);

namespace quennary {

GamepadState readGamepads() {
  GamepadState state;
  const int facts = web_gamepads_read(state.values.data(), state.values.data() + GamepadState::kButtons);
  state.found = facts >= 1;
  state.known = facts >= 2;
  return state;
}

}  // namespace quennary
