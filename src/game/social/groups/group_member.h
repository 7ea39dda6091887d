#pragma once

#include <memory>
#include <string>

#include "game/player/record.h"

namespace quennary {

class Group;

/// The summary of another pilot that comes with a join request or an invitation.
class PlayerShipObject : public Record {
 public:
  using Record::Record;

  int getServerUID() const { return whole("server_uid"); }  ///< the id of the ship
  std::string getName() const;                              ///< guests are named after their faction
  bool isFacebookImageAllowed() const { return whole("picture_visible") == 1; }
  std::string getFBId() const { return text("fb_id"); }
  int getFaction() const { return whole("faction"); }
  /// The suffix of the ship's pictures.
  std::string getFactionColor() const { return getFaction() == 1 ? "R" : getFaction() == 2 ? "G" : ""; }
  std::string getShipType() const { return text("type"); }
  int getDominationLevel() const { return whole("domination_level"); }
  double getGroupBonus() const { return data_["domination_bonus"].real() * 100; }  ///< in percent
  /// One significant digit below 10, a whole number from there on.
  std::string getGroupBonusPercent() const;
  int getRank() const { return whole("rank"); }
  /// The group that an invitation is for.
  std::string getGroup() const { return text("groupname"); }
  void setGroup(const std::string& name) { data_.set("groupname", name); }
};

/// One member of a fight group. It knows its group by name only, since lists replace the groups.
class GroupMember : public Record {
 public:
  GroupMember(Value shipData, bool isAdmin) : Record(std::move(shipData)), isAdmin_(isAdmin) {}

  int getId() const { return whole("server_uid"); }  ///< of the ship
  std::string getName() const { return PlayerShipObject(data_).getName(); }
  std::string getShipType() const { return text("type"); }
  int getShipClass() const { return whole("class_type"); }  ///< see UnitClass
  int getLocation() const { return whole("room"); }         ///< the id of a sector
  /// Also has "rank", "docked" and "domination_level".
  const Value& getShipData() const { return data_; }
  int getFaction() const { return whole("faction"); }
  std::string getFBId() const { return text("fb_id"); }
  bool isFacebookImageAllowed() const { return whole("picture_visible") == 1; }
  std::string getZarnessaId() const { return text("zarnessa_id"); }
  double getGroupBonus() const { return data_["domination_bonus"].real(); }  ///< 0.05 is 5 %
  std::string getGroupBonusPercent() const;

  bool isAdmin() const { return isAdmin_; }
  void setAdmin(bool leads) { isAdmin_ = leads; }
  const std::string& getGroupName() const { return group_; }
  void setGroup(std::string name) { group_ = std::move(name); }
  /// None once the controller no longer knows it.
  std::shared_ptr<Group> getGroup() const;

 private:
  bool isAdmin_;
  std::string group_;
};

using GroupMemberPtr = std::shared_ptr<GroupMember>;

}  // namespace quennary
