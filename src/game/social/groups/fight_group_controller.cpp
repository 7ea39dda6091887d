#include "game/social/groups/fight_group_controller.h"

#include <algorithm>

#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/prices.h"
#include "game/space/map/map_rules.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/travel/entry.h"
#include "game/space/world/sector_controller.h"
#include "rules/items.h"

namespace quennary {
namespace {

constexpr int kDefaultGroupLimit = 5;

/// Whether the player's level lets him fight other pilots in that sector.
bool hasLevelFor(const BasePlayer& player, const Sector& sector) {
  const auto passed = [&](std::string_view entry) {
    const CustomPrice level = player.part<CustomPriceList>().getPriceByName(entry);
    return level && player.getXPLevel() > level.getAmount();
  };
  if (passed("fightgroup_capital_unlock_level")) return true;
  if (passed("fightgroup_battle_unlock_level")) return sector.getMaxSize() <= 2;
  if (passed("fightgroup_assault_unlock_level")) return sector.getMaxSize() <= 1;
  return sector.isForStarters();
}

bool isWithinReach(const BasePlayer& player, const Group& group) {
  if (group.isBeginner() && ownVisitor().blueprint != item::kStarterShip) return false;
  if (group.getJumpLocation().empty() || group.isPvEInstance()) return true;
  const SectorPtr sector = Global::getSector()->getSector(group.getJumpLocation());
  if (!sector || !mayEnter(*sector)) return false;
  if (!sector->getPrimaryMaterial().empty() && !MapPilot::current().mayMine) return false;
  return !sector->isPVPAllowed() || hasLevelFor(player, *sector);
}

}  // namespace

FightGroupController* Global::getGroupController() {
  return basePlayer ? &basePlayer->part<FightGroupController>() : nullptr;
}

std::string_view objectiveFor(const Sector& sector) {
  if (sector.hasAlert) return Objective::killAlert;
  if (sector.hasStorm) return Objective::storm;
  if (!sector.isPVPAllowed()) return sector.hasPirateOutpost() ? Objective::pirateConquer : "";
  const bool held =
      sector.hasOutpost() && sector.getOutpost()->getOwnerFaction() == Global::basePlayer->getFactionId();
  return held || !sector.hasOutpost() ? Objective::kill : Objective::conquer;
}

FightGroupController::FightGroupController(BasePlayer& player) : player_(player) {
  listenToMembership();
  listenToInvitations();
  listenToJumps();
  player.informed.connect(scope_, [this](const Value&) { reset(); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    reset();
    timers_.reset();
    question_.reset();
    offers_.clear();
    currentOffer_ = {};
    helpRequests_.clear();
  });
}

void FightGroupController::hear(ServerMessage message, Handler handler) {
  Global::server->addExtensionListener(scope_, message,
                                       [this, handler](const Value& news) { (this->*handler)(news); });
}

// Unlike Global::getPlayerID(), this is also known while the player is docked.
int FightGroupController::ownShip() const { return player_.getSmartfoxID(); }

GroupPtr FightGroupController::named(const Value& news) const {
  const std::string_view name = news["fightgroup_name"].view();
  return isCurrent(name) ? current_ : getGroup(name);
}

GroupPtr FightGroupController::getGroup(std::string_view name) const {
  const auto found = std::ranges::find(groups_, name, &Group::getName);
  return found == groups_.end() ? nullptr : *found;
}

bool FightGroupController::isLeader() const { return current_ && current_->isAdmin(player_.getServerUID()); }

GroupMemberPtr FightGroupController::getGroupMember(int shipId) const {
  for (const GroupPtr& group : groups_)
    if (GroupMemberPtr member = group->getMember(shipId)) return member;
  return nullptr;
}

std::vector<GroupPtr> FightGroupController::getGroupList(bool getMyGroup, bool otherFactionGroups) const {
  std::vector<GroupPtr> list = groups_;
  std::erase_if(list, [&](const GroupPtr& group) {
    if (group->isMember(ownShip())) return !getMyGroup;
    const bool foreign = group->getFactionId() != player_.getFactionId();
    return group->isPrivate() || (foreign && !otherFactionGroups) || !isWithinReach(player_, *group);
  });
  return list;
}

int FightGroupController::getMaximumMemberCount() const {
  const CustomPrice limit = player_.part<CustomPriceList>().getPriceByName("max_fightgroup_size");
  return limit ? limit.getAmount() : kDefaultGroupLimit;
}

std::string FightGroupController::proposeName() const {
  return fmt::format("{}::{}", inMilliseconds(player_.clock.now()), player_.getName());
}

void FightGroupController::leaveCurrent() {
  if (current_) Global::requests->removeShipFromFightgroup(current_->getName(), ownShip());
}

void FightGroupController::kickMember(int shipId) {
  if (isLeader()) Global::requests->kickFromFightgroup(current_->getName(), shipId);
}

void FightGroupController::requestNotStartedGroups() { Global::requests->requestNotStartedFightgroups(); }

void FightGroupController::reset() {
  awaited_.reset();
  ownJump_.reset();
  groups_.clear();
  if (current_) dropCurrent(true);
}

}  // namespace quennary
