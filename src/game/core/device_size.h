#pragma once

#include <algorithm>

#include "platform/device.h"

namespace quennary {

/// How large a device's screen is, from 1 for the smallest phones to 4: weaker devices get lighter art and
/// effects by it. Sides in pixels, in any order.
constexpr int deviceSize(int width, int height) {
  const int shorter = std::min(width, height), longer = std::max(width, height);
  if (shorter <= 480) return 1;
  if ((shorter == 600 && longer == 1024) || longer == 1136) return 3;
  if (shorter <= 640) return 2;
  return shorter <= 768 ? 3 : 4;
}

/// The size class of the device that this runs on or emulates.
inline int deviceSize() {
  const Device& device = Device::current();
  return deviceSize(device.screenWidth, device.screenHeight);
}

static_assert(deviceSize(480, 800) == 1 && deviceSize(960, 640) == 2 && deviceSize(1024, 600) == 3);
static_assert(deviceSize(640, 1136) == 3 && deviceSize(768, 1024) == 3 && deviceSize(1920, 1080) == 4);

}  // namespace quennary
