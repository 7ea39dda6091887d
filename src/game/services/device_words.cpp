/*
 * Sorts the current device into the fixed words that servers and trackers expect. platformCode()
 * decides from the device kind first and the system name second; platform() and model() build on
 * its answer through isAndroid() and isIOS(), so a change there reaches them too.
 */
#include "game/services/device_words.h"

#include <cmath>

#include "game/account/player_device.h"
#include "platform/device.h"

namespace quennary {

std::string DeviceWords::platformCode() {
  const Device& device = Device::current();
  if (device.kind == Device::Kind::android) return "AND";
  if (device.kind != Device::Kind::web) return "IOS";
  if (device.system.find("Windows") != std::string::npos) return "WIN";
  return device.system.find("Mac") != std::string::npos ? "MAC" : "LNX";
}

bool DeviceWords::isDesktop() { return Device::current().kind == Device::Kind::web; }

bool DeviceWords::isLargeTablet() {
  constexpr double TABLET_THRESHOLD = 7;
  // Rounding to hundredths comes first, so 6.996 inches becomes 7.00 and counts as large.
  return std::round(Device::current().inches() * 100) / 100 >= TABLET_THRESHOLD;
}

std::string DeviceWords::platform() { return isAndroid() ? "android" : isIOS() ? "apple" : "pc"; }

std::string DeviceWords::device() {
  constexpr const char* kWords[] = {"pc", "phone", "tablet"};
  return kWords[PlayerDevice::type()];
}

const char* DeviceWords::client() {
  constexpr const char* kClients[] = {"browser", "android", "iphone", "ipad"};
  return kClients[int(Device::current().kind)];
}

std::string DeviceWords::model() {
  const std::string& system = Device::current().system;
  if (isAndroid()) return PlayerDevice::model();
  // Without a space rfind() gives npos, npos + 1 wraps to 0 and the whole text stays.
  return isIOS() ? system.substr(system.rfind(' ') + 1) : system;
}

}  // namespace quennary
