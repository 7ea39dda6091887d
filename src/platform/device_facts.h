#pragma once

#include "platform/device.h"

namespace quennary {

/// What this system tells of the device; all but the id and the screen.
Device readDevice();
void readScreen(Device& device);

}  // namespace quennary
