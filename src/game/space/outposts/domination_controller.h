#pragma once

#include <array>
#include <string>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class BasePlayer;

/// Keeps the outposts of all sectors in step with the server's news, and raises them as OutpostEvent notices.
/// It is a part of the player, so it hears the server before any entity does: `Global::getDomination()`.
class DominationController {
 public:
  explicit DominationController(BasePlayer& player);

  /// The letter in the names of a faction's art.
  static std::string getFactionColor(int faction) { return faction == 1 ? "R" : "G"; }
  /// How many of the sectors with PvP each of the two factions holds.
  std::array<int, 2> getSectorStatus() const;

 private:
  void onUnderAttack(const Value& news) const;

  BasePlayer& player_;
  Scope scope_;
};

}  // namespace quennary
