#include "game/account/player_device.h"

#include <cmath>

#include "platform/device.h"

namespace quennary {
namespace {

constexpr double kTablet = 5;  // inches from corner to corner

}  // namespace

std::string PlayerDevice::id() {
  // A browser or a desk is often shared: whoever logs out there stays out. Phones belong to one player.
  const Device& device = Device::current();
  return device.kind == Device::Kind::web ? std::string() : device.id;
}

std::string PlayerDevice::platform() {
  switch (Device::current().kind) {
    case Device::Kind::android:
      return "android";
    case Device::Kind::iphone:
    case Device::Kind::ipad:
      return "ios";
    default:
      return "web";
  }
}

std::string PlayerDevice::model() {
  const std::string& model = Device::current().model;
  return model.empty() ? "unknown" : model;
}

int PlayerDevice::type() {
  const Device& device = Device::current();
  if (!device.touch) return 0;
  const double inches = std::hypot(device.screenWidth, device.screenHeight) / device.dotsPerInch;
  return device.kind == Device::Kind::ipad || inches > kTablet ? 2 : 1;
}

}  // namespace quennary
