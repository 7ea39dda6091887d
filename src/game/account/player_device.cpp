#include "game/account/player_device.h"

#include "game/assets/storage/local_cache.h"
#include "game/core/global.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr double kTablet = 5;  // inches from corner to corner

}  // namespace

std::string PlayerDevice::id() {
  // A browser or a desk is often shared: whoever logs out there stays out. Phones belong to one player.
  return Device::current().kind == Device::Kind::web ? std::string() : Global::cache->deviceId();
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
  return device.kind == Device::Kind::ipad || device.inches() > kTablet ? 2 : 1;
}

}  // namespace quennary
