#include "game/core/performance_settings.h"

#include "platform/device.h"

namespace quennary {
namespace {

constexpr SetupData kLeast{30, false, false, false, 0.2};
constexpr SetupData kModest{36, false, false, false, 0.5};
constexpr SetupData kMuch{36, true, true, true, 0.9};
constexpr SetupData kAll{60, true, true, true, 1};

const SetupData& choose(const Device& device, int size) {
  if (!device.touch) return kAll;
  // The largest touch screens have so many pixels to fill that they show less than those a size smaller.
  return size == 1 ? kLeast : size == 3 ? kMuch : kModest;
}

}  // namespace

PerformanceSettings::PerformanceSettings(const Device& device, int deviceSize)
    : current(&choose(device, deviceSize)) {}

}  // namespace quennary
