#include "game/social/jobs/job.h"

#include "game/core/global.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/world/sector_controller.h"

namespace quennary {

GroupPtr GroupMissionJob::getGroup() const {
  if (groupLocal) return groupLocal;
  const FightGroupController& groups = *Global::getGroupController();
  // A list may leave out the player's own group.
  const GroupPtr& own = groups.getCurrentGroup();
  return own && own->getName() == group ? own : groups.getGroup(group);
}

bool GroupMissionJob::pursues(std::string_view objective) const {
  const GroupPtr record = getGroup();
  return record && record->getObjective() == objective;
}

std::string GroupMissionJob::getPVPMatchType() const {
  const GroupPtr record = getGroup();
  return record ? record->getPVPType() : "";
}

bool GroupMissionJob::hasStarted() const {
  const GroupPtr record = getGroup();
  return record && record->hasStarted();
}

bool GroupMissionJob::isInstanceMission() const {
  const GroupPtr record = getGroup();
  return record && record->isPvEInstance();
}

bool GroupMissionJob::isPirateCashMission() const {
  if (!isPirateMission()) return false;
  const SectorPtr sector = Global::getSector()->getSector(getGroup()->getLocation());
  return sector && sector->getPrimaryMaterial().empty();
}

}  // namespace quennary
