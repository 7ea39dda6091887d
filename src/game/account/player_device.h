#pragma once

#include <string>

namespace quennary {

/// The device as the account service and the statistics call it.
struct PlayerDevice {
  static std::string id();        ///< opens the account made on it; empty when there is no such way in
  static std::string platform();  ///< "web", "ios" or "android"
  static std::string model();     ///< "unknown" when nobody says
  static int type();              ///< 0 with a mouse, 1 a phone, 2 a tablet
};

}  // namespace quennary
