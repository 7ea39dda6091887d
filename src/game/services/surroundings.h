#pragma once

#include <string>
#include <string_view>

#include "game/core/install_referrer.h"

namespace quennary {

/// What the services ask of the rest of the game. Features report at any time, also in tests that have no
/// account or player, so each of these has an answer when the asked part doesn't exist.
struct Surroundings {
  static std::string coreId();  ///< "0" while nobody is known
  static Value loginData();
  static std::string sectorName();
  static std::string installReferrer();
  static InstallReferrer::Marketing marketing();
  /// Options of services are missing wherever a service isn't used, which is not worth a report.
  static std::string optionText(std::string_view key);
  static bool optionOn(std::string_view key);
  /// A service's own window takes the player out of the game, who is not gone for that.
  static void setAway(bool away);
  static void logSocialEvent(std::string_view name, double valueToSum = 0, const Value& parameters = {});
};

}  // namespace quennary
