#pragma once

#include <array>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/social/groups/group_member.h"
#include "rules/groups.h"

namespace quennary {

/// A group's call for one more ship.
class GroupHelpRequest {
 public:
  GroupHelpRequest(Value groupData, int type) : groupData_(std::move(groupData)), type_(type) {}
  /// The group's record, shared by all copies; a Group can be built from it.
  const Value& getGroupData() const { return groupData_; }
  std::string getGroupName() const { return groupData_["name"].text(); }
  int getType() const { return type_; }  ///< see UnitClass

 private:
  Value groupData_;
  int type_;
};

/// One fight group: the server's record, and what this client has noted about it. The controller replaces
/// these objects with every list, so whoever lasts longer than a call keeps the name and asks again.
///
/// Members have two ids: that of the ship, which is also the entity's, and that of the account.
class Group : public ObjectiveType {
 public:
  /// What the job head shows.
  enum class State : uint8_t { unset, clear, help, backup, complete, waiting, material };
  struct StateParams {
    int type;          ///< help and backup: the UnitClass that was asked for
    std::string name;  ///< backup: who has answered
  };

  explicit Group(const Value& record) { refresh(record); }
  /// Keeps the client's marks, a take-off time that is set, and the opponent if the record names none.
  void refresh(const Value& record);

  int id() const;  ///< the number in its name; younger groups have higher ones
  std::string getName() const { return data_["name"].text(); }
  std::string getNameStripped() const { return strippedGroupName(getName()); }
  std::string getCreatorName() const;
  /// For the screen, where the name itself would mean nothing: the objective in the player's language.
  std::string getDisplayGroupName() const;
  std::string getObjective() const { return data_["display_goal"].text(); }
  void setObjective(const std::string& key) { data_.set("display_goal", key); }
  int getObjectiveType() const { return whole("goal_type"); }
  bool isPVPMatch() const { return getObjective() == Objective::deathmatch; }
  bool isPvEInstance() const { return getObjectiveType() == COMPLETE_INSTANCE; }
  int getFactionId() const { return whole("faction"); }
  std::string getPVPType() const { return data_["pvp_type"].text(); }
  int getInstanceDifficulty() const { return data_["instance_difficulty"].number(-1); }
  bool isBeginner() const { return whole("is_beginner") == 1; }
  bool isPrivate() const { return whole("closed") == 1; }
  bool isvs() const { return data_["is_vs"].flag(); }
  bool isAlienRaid() const { return data_["isAlienRaid"].flag(); }
  std::shared_ptr<Group> getVSGroup() const;

  std::string getLocation() const;  ///< the name of a sector; empty for none
  std::string getJumpLocation() const;
  void setJumpLocation(const std::string& sector);

  // Members
  int getMaxMemberCount() const { return whole("min_players"); }
  void setMinMember(int size) { data_.set("min_players", size); }
  int getMemberCount() const { return whole("membercount"); }
  void setMemberCount(int count) { data_.set("membercount", count); }
  const std::vector<GroupMemberPtr>& getMembers() const { return members_; }
  GroupMemberPtr getMember(int shipId) const;
  bool isMember(int shipId) const { return getMember(shipId) != nullptr; }
  /// Leaves the member count to the caller.
  GroupMemberPtr addMember(const Value& record);
  GroupMemberPtr removeMember(int shipId);
  int getLeaderID() const { return whole("leader"); }  ///< of the account
  int getLeaderShipSize() const { return whole("leader_ship_size"); }
  bool isAdmin(int accountId) const { return accountId == getLeaderID(); }
  const GroupMemberPtr& getAdmin() const { return admin_; }
  void setAdmin(const Value& ship);
  int getGroupBonusFloat() const;  ///< of all members, in whole percent
  std::string getGroupBonus() const { return std::to_string(getGroupBonusFloat()); }

  // Ships of each UnitClass: how many it asks for, and how many it has.
  int minimumOf(int unitClass) const { return minimums_.at(size_t(unitClass)); }
  int membersOf(int unitClass) const;
  bool lacks(int unitClass) const { return membersOf(unitClass) < minimumOf(unitClass); }
  /// Full, with all the classes that it asks for.
  bool isComplete() const;
  /// Asks for one more of that class; `any` asks for no class at all.
  void requireUnit(int unitClass);

  // Taking off
  double getTimeToTakeoff() const;  ///< milliseconds; negative once it has passed
  void setTimeToTakeoff(int64_t serverTime) { takeoff_ = serverTime; }
  void launch() const;
  void delayLaunch() const;
  void start() { data_.set("is_started", 1); }
  bool hasStarted() const { return whole("is_started") == 1; }
  void end() { ended_ = true; }  ///< it flies home, and takes no more orders
  bool hasEnded() const { return ended_; }
  /// Its journey is no longer the player's, who may join it again later.
  void leave();

  // The client's marks
  bool requestSended = false, requestDeclined = false;
  State getState() const { return state_; }
  const StateParams& getStateParams() const { return stateParams_; }
  void setState(State state, StateParams params = {});
  const std::optional<GroupHelpRequest>& getHelpRequest() const { return helpRequest_; }
  void setHelpRequest(GroupHelpRequest request) { helpRequest_ = std::move(request); }
  void addInvitedUser(int shipId) { invited_.insert(shipId); }
  void removeInvitedUser(int shipId) { invited_.erase(shipId); }
  bool wasInvited(int shipId) const { return invited_.contains(shipId); }
  void addDeclinedUser(int shipId) { declined_.insert(shipId); }
  void removeDeclinedUser(int shipId) { declined_.erase(shipId); }
  bool wasDeclined(int shipId) const { return declined_.contains(shipId); }
  int getRaidLevel() const { return raidLevel_; }
  void increaseRaidLevel() { ++raidLevel_; }
  void resetRaidLevel() { raidLevel_ = 1; }

  // No caller in the game.
  const Value& getVSGroupData() const { return opponent_; }
  int getMinTankClassShips() const { return minimumOf(UnitClass::tank); }
  int getMinSupportClassShips() const { return minimumOf(UnitClass::support); }
  int getMinDamageClassShips() const { return minimumOf(UnitClass::damage); }
  int getNumTankClassMembers() const { return membersOf(UnitClass::tank); }
  int getNumSupportClassMembers() const { return membersOf(UnitClass::support); }
  int getNumDamageClassMembers() const { return membersOf(UnitClass::damage); }
  void lockLeave() { leaveLocked_ = true; }
  void unlockLeave() { leaveLocked_ = false; }
  bool openToLeave() const { return !leaveLocked_; }

 private:
  int whole(std::string_view key) const { return data_[key].number(); }

  Value data_, opponent_;
  std::vector<GroupMemberPtr> members_;
  GroupMemberPtr admin_;
  std::array<int, UnitClass::count> minimums_{};
  std::string jumpLocation_;
  int64_t takeoff_ = 0;
  State state_ = State::unset;
  StateParams stateParams_{};
  std::optional<GroupHelpRequest> helpRequest_;
  std::set<int> invited_, declined_;
  int raidLevel_ = 1;
  bool ended_ = false, leaveLocked_ = false;
};

using GroupPtr = std::shared_ptr<Group>;

}  // namespace quennary
