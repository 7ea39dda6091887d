#pragma once

#include "game/progress/missions/mission.h"

namespace quennary {

/// Lets the giver introduce a story's first mission, and then opens the mission's pop-up. It shows nothing
/// of its own.
struct UIMissionIntro {
  static void show(const MissionPtr& mission);
  /// The same with the first held mission, for developers.
  static void missionintro();
};

/// What a tap on a mission's head does: it opens the pop-up, after the intro if that is still due, or the
/// closing talk.
void openMission(const MissionPtr& mission);

}  // namespace quennary
