#include "game/social/groups/group.h"

#include <algorithm>
#include <cmath>

#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/social/groups/fight_group_controller.h"

namespace quennary {
namespace {

/// What follows the first `open`, up to the next `close` or the end; empty without an `open`.
std::string between(const std::string& text, std::string_view open, std::string_view close) {
  const size_t mark = text.find(open);
  if (mark == text.npos) return {};
  const std::string rest = text.substr(mark + open.size());
  return rest.substr(0, rest.find(close));
}

}  // namespace

void Group::refresh(const Value& record) {
  // A copy, since calls for help keep the record too.
  data_ = record.clone();
  if (takeoff_ == 0) takeoff_ = data_["launch_time"].integer();
  if (data_["vs_group"].isObject()) opponent_ = data_["vs_group"];
  minimums_ = {0, whole("min_tanks"), whole("min_supporters"), whole("min_fighters")};
  members_.clear();
  for (const auto& [key, member] : data_.entries())
    if (key.view().substr(0, key.view().find('_')) == "member") addMember(member);
}

int Group::id() const { return Value(between(getName(), "(", ")")).number(); }
std::string Group::getCreatorName() const { return between(getName(), "::", "::"); }

std::string Group::getDisplayGroupName() const {
  return Global::_ln(getObjective().empty() ? "fightgroup.backup.name" : getObjective());
}

GroupPtr Group::getVSGroup() const {
  return opponent_.has("name") ? Global::getGroupController()->getGroup(opponent_["name"].view()) : nullptr;
}

std::string Group::getLocation() const {
  const std::string location = data_["location"].text();
  return location == "0" ? "" : location;
}

std::string Group::getJumpLocation() const {
  return jumpLocation_.empty() ? data_["location"].text() : jumpLocation_;
}

void Group::setJumpLocation(const std::string& sector) {
  jumpLocation_ = sector;
  data_.set("location", sector);
}

GroupMemberPtr Group::getMember(int shipId) const {
  const auto found = std::ranges::find(members_, shipId, &GroupMember::getId);
  return found == members_.end() ? nullptr : *found;
}

GroupMemberPtr Group::addMember(const Value& record) {
  const auto member = std::make_shared<GroupMember>(record, isAdmin(record["user"].number()));
  member->setGroup(getName());
  members_.push_back(member);
  if (member->isAdmin()) admin_ = member;
  return member;
}

GroupMemberPtr Group::removeMember(int shipId) {
  const GroupMemberPtr member = getMember(shipId);
  if (!member) return nullptr;
  std::erase(members_, member);
  removeInvitedUser(shipId);
  removeDeclinedUser(shipId);
  setMemberCount(getMemberCount() - 1);
  return member;
}

void Group::setAdmin(const Value& ship) {
  if (admin_) admin_->setAdmin(false);
  admin_ = getMember(ship["server_uid"].number());
  if (admin_) admin_->setAdmin(true);
  data_.set("leader", ship["user"]);
}

int Group::getGroupBonusFloat() const {
  double sum = 0;
  for (const GroupMemberPtr& member : members_) sum += member->getGroupBonus();
  return int(std::lround(sum * 100));
}

int Group::membersOf(int unitClass) const {
  return int(std::ranges::count(members_, unitClass, &GroupMember::getShipClass));
}

bool Group::isComplete() const {
  return getMemberCount() == getMaxMemberCount() && !lacks(UnitClass::tank) && !lacks(UnitClass::support) &&
         !lacks(UnitClass::damage);
}

void Group::requireUnit(int unitClass) {
  if (unitClass == UnitClass::any)
    minimums_ = {};
  else if (unitClass > 0 && unitClass < UnitClass::count)
    minimums_[size_t(unitClass)] = membersOf(unitClass) + 1;
}

double Group::getTimeToTakeoff() const { return double(takeoff_) - Global::server->getServerTime(); }

void Group::launch() const {
  if (isPvEInstance())
    Global::requests->launchPvEInstance(getName());
  else
    Global::requests->launchGroupJump(getName());
}

void Group::delayLaunch() const { Global::requests->delayGroupJump(getName()); }

void Group::leave() {
  ended_ = false;
  jumpLocation_.clear();
  setState(State::unset);
}

void Group::setState(State state, StateParams params) {
  state_ = state;
  stateParams_ = std::move(params);
}

}  // namespace quennary
