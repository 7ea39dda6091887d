#pragma once

#include <optional>
#include <string>

#include "game/social/groups/hud/group_overlay.h"

namespace quennary {

/// Counts down to a jump by the server's clock, and goes when the time is up. It starts no jump.
class GroupCountdown : public GroupOverlay {
 protected:
  using GroupOverlay::GroupOverlay;
  void countDown(double milliseconds);
};

/// Before the group jumps to its next sector.
class UIFightGroupMissionJumpCountdown final : public GroupCountdown {
 public:
  UIFightGroupMissionJumpCountdown();
  /// Titles are shown as they are. Raids have no usual ones, and without any title nothing is shown.
  void show(double milliseconds, std::optional<std::string> title1 = {},
            std::optional<std::string> title2 = {});
};

/// Before the group jumps home; its button jumps at once.
class UIFightGroupMissionReturnJumpCountdown final : public GroupCountdown {
 public:
  UIFightGroupMissionReturnJumpCountdown();
  void show(double milliseconds);
  /// Pops up anew, if it runs.
  void unblock();

  // No caller in the game.
  /// Until unblock() it counts unseen.
  void block();

 private:
  bool blocked_ = false;
};

}  // namespace quennary
