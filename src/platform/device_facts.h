#pragma once

#include "platform/device.h"

namespace quennary {

/// What the system reports about the device: everything except the id and the screen.
Device readDevice();
void readScreen(Device& device);

}  // namespace quennary
