#pragma once

#include <string>

namespace quennary {

/// The words by which outside services know the device.
struct DeviceWords {
  static std::string platformCode();  ///< "WIN", "MAC", "LNX", "IOS" or "AND"
  static bool isDesktop();
  static bool isAndroid() { return platformCode() == "AND"; }
  static bool isIOS() { return platformCode() == "IOS"; }
  /// The collector draws the line at seven inches; the game itself at five.
  static bool isLargeTablet();
  static std::string platform();  ///< "android", "apple" or "pc"
  static std::string device();    ///< "tablet", "phone" or "pc"
  static std::string model();
  static const char* client();  ///< for the game server: "browser", "android", "iphone" or "ipad"
};

}  // namespace quennary
