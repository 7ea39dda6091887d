#pragma once

#include <array>
#include <string_view>

namespace quennary {

/// All connected gamepads as one. The system maps each device's own controls onto the standard layout.
struct GamepadState {
  /// The buttons come first, from 0 to 1; then the axes, from -1 to 1, growing to the right and downwards.
  static constexpr auto kControls = std::to_array<std::string_view>(
      {"action_down",      "action_right",      "action_left",   "action_up",    "left_button",
       "right_button",     "left_trigger",      "right_trigger", "meta_back",    "meta_start",
       "stick_left_press", "stick_right_press", "dpad_up",       "dpad_down",    "dpad_left",
       "dpad_right",       "meta_menu",         "meta_trackpad", "meta_options", "stick_left_x",
       "stick_left_y",     "stick_right_x",     "stick_right_y"});
  static constexpr size_t kButtons = 19;

  bool found = false;                            ///< there is a device
  bool known = false;                            ///< and the system knows its layout
  std::array<float, kControls.size()> values{};  ///< of each control, the one that is moved furthest
};

/// The first call starts the system's gamepad support.
GamepadState readGamepads();

}  // namespace quennary
