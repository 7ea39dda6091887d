#pragma once

#include <string_view>

namespace quennary {

/// Product analytics, while the remote option "mp_status" is on and once `init` has made the client. Its kit
/// is "productAnalytics": start {token}, identify {id}, register {properties}, setProfile {properties}, track
/// {name}, charge {price}.
struct MixPanelHelper {
  static void init();
  static void identify(std::string_view uid);
  /// Goes along with every later event of the run.
  static void registerProperty(std::string_view key, std::string_view value);
  static void eventPropertiesToProfile();
  static void trackLogin();
  static void trackRegister();
  static void trackPayment(double price);
};

}  // namespace quennary
