#include "game/social/jobs/job_list.h"

#include <algorithm>

#include "base/log.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/ships/player.h"
#include "game/space/travel/entry.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

/// Seen from home: a started group that is on its way back, or has nothing to offer any more.
bool isOver(const Group& group, const SectorPtr& target) {
  const bool leaderIsHereAlone = group.getMemberCount() == 1 && group.getAdmin() &&
                                 Global::world->entities.getEntity(group.getAdmin()->getId());
  return group.hasStarted() && (leaderIsHereAlone || group.isPVPMatch() || (target && target->isHome()));
}

/// The group controller has already left out those that the player's ship can't join.
bool suitsPlayer(const Group& group) {
  if (group.getJumpLocation().empty() || group.isPvEInstance()) return true;
  const SectorPtr sector = Global::getSector()->getSector(group.getJumpLocation());
  if (sector && !sector->getData().has("strategy")) return false;
  return !isAtHome() || !isOver(group, sector);
}

/// None if the player's ship is not what the call asks for.
GroupPtr groupOfCall(const GroupHelpRequest& call) {
  const auto group = std::make_shared<Group>(call.getGroupData());
  const SectorPtr sector = Global::getSector()->getSector(group->getJumpLocation());
  if (!sector || !mayEnter(*sector)) return nullptr;
  const Player* const ship = Global::getPlayer();
  if (ship && call.getType() != UnitClass::any && call.getType() != ship->getShipBlueprint().getClassType())
    return nullptr;
  group->requireUnit(call.getType());
  group->setHelpRequest(call);
  return group;
}

/// Empty if nothing keeps the player out.
std::string_view obstacleOf(const Group& group) {
  const int members = group.getMemberCount();
  if (group.hasEnded()) return "ended";
  if (group.isPrivate()) return "is private";
  // Raids are larger than other groups may be.
  if (!group.isPvEInstance() && members >= Global::getGroupController()->getMaximumMemberCount())
    return "is over max size";
  if (members >= group.getMaxMemberCount()) return "is full";
  return group.getFactionId() == Global::basePlayer->getFactionId() ? "" : "wrong faction";
}

}  // namespace

bool isAtHome() { return Global::getSector()->getCurrent()->isHome(); }

Jobs collectJobs() {
  const FightGroupController& controller = *Global::getGroupController();
  std::vector<GroupPtr> groups = controller.getGroupList(true, true);
  std::erase_if(groups, [](const GroupPtr& group) { return !suitsPlayer(*group); });
  for (const GroupHelpRequest& call : controller.getHelpRequests()) {
    const GroupPtr caller = groupOfCall(call);
    if (!caller) continue;
    std::erase_if(groups, [&](const GroupPtr& group) { return group->getName() == caller->getName(); });
    groups.push_back(caller);
  }
  std::ranges::stable_sort(groups, {}, &Group::id);
  Jobs jobs;
  for (const GroupPtr& group : groups) jobs.emplace_back(group, group->getHelpRequest().has_value());
  return jobs;
}

bool isAvailable(const GroupMissionJob& job) {
  const GroupPtr group = job.getGroup();
  if (!group) return false;
  const std::string_view obstacle = obstacleOf(*group);
  if (!obstacle.empty()) logDebug("jobs", "{} - {}", job.getName(), obstacle);
  return obstacle.empty() && !group->isMember(Global::basePlayer->getSmartfoxID());
}

Jobs newestJobs(size_t most) {
  std::vector<GroupPtr> groups = Global::getGroupController()->getGroupList();
  std::ranges::stable_sort(groups, std::greater(), &Group::id);
  Jobs jobs;
  for (const GroupPtr& group : groups) {
    // Raids can't be joined from a tile away from home.
    const bool hasRoom = !group->isPvEInstance() && group->getMemberCount() < group->getMaxMemberCount();
    if (hasRoom && jobs.size() < most) jobs.emplace_back(group);
  }
  return jobs;
}

}  // namespace quennary
