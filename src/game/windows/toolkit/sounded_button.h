#pragma once

#include "controls/toggle.h"

namespace quennary {

// Every button clicks when it is pressed, so these are only other names.
using SoundedButton = Button;
using SoundedToggleButton = ToggleButton;

}  // namespace quennary
