#pragma once

#include <string>

#include "base/clock.h"
#include "game/social/groups/group.h"
#include "game/social/groups/hud/group_overlay.h"

namespace quennary {

/// Shown at home while the own group gathers: how many have come, and when it takes off at the latest. When
/// that time is up the leader gets the buttons to launch or wait; beginners' groups launch by themselves.
class UIFightGroupMissionMemberWait final : public GroupOverlay {
 public:
  UIFightGroupMissionMemberWait();
  /// Matches have a window of their own, so one side of a match shows nothing.
  void show(GroupPtr group, bool versus = false);

 private:
  void showOwnGroup();
  void update();
  void showMembers();
  void showChoice();
  void showTitles(std::string_view stem, bool secondLine = true);
  void showButtons(bool launch, bool others);

  GroupPtr group_;
  Duration nextLaunch_{};
};

}  // namespace quennary
