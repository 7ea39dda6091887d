#pragma once

namespace quennary {

/// The "type" of a faction alert. Any other number is an alert about a few sectors too.
struct AlertKind {
  static constexpr int sectors = 1, totalDomination = 4, battleFleet = 5;
};

}  // namespace quennary
