#pragma once

#include <string>
#include <vector>

#include "game/social/groups/group.h"

namespace quennary {

/// One entry of the job board: it names a fight group and tells what kind of mission that pursues. The name
/// is its identity. A held job, which stands for a call for help, answers from the record that it was made
/// with; any other asks the group controller each time. Once its group is gone, every test is false.
class GroupMissionJob {
 public:
  explicit GroupMissionJob(const GroupPtr& record, bool held = false)
      : group(record->getName()), groupLocal(held ? record : nullptr) {}

  const std::string& getName() const { return group; }
  bool isLocalGroupJob() const { return groupLocal != nullptr; }
  GroupPtr getGroup() const;

  bool hasStarted() const;
  bool isPVPMatch() const { return pursues(Objective::deathmatch); }
  bool isStormMission() const { return pursues(Objective::storm); }
  bool isAlertMission() const { return pursues(Objective::factionAlert) || pursues(Objective::killAlert); }
  bool isPVPMission() const { return pursues(Objective::kill) || pursues(Objective::conquer); }
  bool isPirateMission() const { return pursues(Objective::pirateConquer); }
  /// Against pirates in a sector where nothing is mined.
  bool isPirateCashMission() const;
  bool isInstanceMission() const;

  // No caller in the game.
  std::string getPVPMatchType() const;

 private:
  bool pursues(std::string_view objective) const;

  std::string group;
  GroupPtr groupLocal;
};

using Jobs = std::vector<GroupMissionJob>;

}  // namespace quennary
