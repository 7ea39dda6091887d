#pragma once

#include <vector>

#include "display/display_object.h"
#include "game/space/effects/reward_targets.h"

namespace quennary {

/// One thing that a player gets: an item, or an amount of money or points.
struct RewardItem {
  using Kind = RewardKind;

  Kind kind = Kind::item;
  double amount = 0;   ///< 0: no number is shown
  int itemTypeId = 0;  ///< of an item

  /// Also for money that the server lists as an item.
  static RewardItem ofType(int itemTypeId, double amount);
  std::string name() const;
  /// What it is worth, as the colour of its light.
  Rgb light() const;
};

/// Lays rewards in a row into the middle of a container, each on its own light. They arrive one after the
/// other, each with a sound, and amounts are counted up. Those that don't fit scroll into view once the last
/// one is there. With `delay` the first one waits, in seconds.
void showRewards(Scope& scope, Container& holder, const std::vector<RewardItem>& rewards, double delay = 0);
/// The tiles leave their window and fly to where they belong in the HUD. Only in space. Returns those that
/// fly.
std::vector<DisplayObjectPtr> collectRewards(const Container& holder);

}  // namespace quennary
