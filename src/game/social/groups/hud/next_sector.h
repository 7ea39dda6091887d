#pragma once

#include <string>

#include "game/social/groups/hud/group_overlay.h"

namespace quennary {

/// Tells the members where their group goes next, and then, if it mines first, what it mines.
class UIFightGroupMissionMemberWaitForLeader final : public GroupOverlay {
 public:
  UIFightGroupMissionMemberWaitForLeader();
  void showNewObjective(bool miningFirst = false, const std::string& titleKey = {});

 private:
  void showMining();
};

}  // namespace quennary
