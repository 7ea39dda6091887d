#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/player/record.h"
#include "rules/alliances.h"

namespace quennary {

/// One player in an alliance's list of members or of join requests.
class AllianceMember : public Record {
 public:
  static constexpr int MEMBER = alliance_rules::kMember, LEADER = alliance_rules::kLeader,
                       FOUNDER = alliance_rules::kFounder;

  AllianceMember() = default;
  AllianceMember(Value data, std::string allianceName)
      : Record(std::move(data)), allianceName_(std::move(allianceName)), online_(data_.has("room")) {}

  int getId() const { return whole("id"); }  ///< of the account
  std::string getName() const { return text("nick"); }
  const std::string& getAllianceName() const { return allianceName_; }
  int getFaction() const { return whole("faction"); }
  int getStatus() const { return whole("alliance_status"); }
  void setStatus(int status) { data_.set("alliance_status", status); }

  bool isOnline() const { return online_; }
  void setOnline() { online_ = true; }
  void setOffline() { online_ = false; }
  int getRoom() const { return data_["room"].number(-1); }  ///< the id of a sector
  std::string getShipType() const { return text("type"); }
  int64_t getLastTimeSeen() const { return time("last_login"); }

  int getXPLevel() const { return whole("xp_level"); }
  int getDPLevel() const { return whole("dp_level"); }
  int getDPPoints() const { return whole("dp"); }
  int getWeeklyDp() const { return whole("week_dp"); }
  int getRank() const { return whole("rank"); }
  int getTimesHelped() const { return whole("times_helped"); }

  int64_t getFBId() const { return data_["fb_id"].integer(); }
  std::string getZarnessaId() const { return text("zarnessa_id"); }

  // No caller in the game.
  bool showFBImage() const { return whole("picture_visible") == 1; }
  int getLastDayWeekDp() const { return whole("last_day_dp"); }
  int64_t getLastHelped() const { return time("last_helped"); }
  int64_t getLastNudged() const { return time("last_nudged"); }
  int getWeekFightDP() const { return whole("fight"); }
  int getWeekMaterialDP() const { return whole("material_dp"); }
  int getXPPoints() const { return whole("xp"); }

 private:
  std::string allianceName_;
  bool online_ = false;
};

/// One message of an alliance's board: what a member has written, or a notice of a change.
class AllianceMessage : public Record {
 public:
  using Record::Record;

  int64_t getId() const { return data_["id"].integer(); }
  int64_t getTime() const { return time("date"); }
  int getSenderId() const { return whole("sender_id"); }
  std::string getMessage() const { return text("text"); }
  bool isNotice() const { return data_["text"].view().starts_with(alliance_rules::kNoticePrefix); }
  /// Whether somebody else has sent it since the board was last looked at.
  bool isNew() const;
};

/// An alliance as the server describes it, with its members, join requests and, once loaded, its board. Only
/// the AllianceController changes it.
class Alliance : public Record {
 public:
  static constexpr int OPEN = alliance_rules::kOpen, INVITATION_ONLY = alliance_rules::kInvitationOnly;
  static constexpr int MAX_MEMBERS = alliance_rules::kMostMembers;

  explicit Alliance(Value data);

  int getId() const { return whole("id"); }
  std::string getName() const { return text("name"); }
  int getFaction() const { return whole("faction"); }
  std::string getDesc() const { return text("description"); }
  void setDescription(const std::string& description) { data_.set("description", description); }
  int getType() const { return whole("invitation_type"); }
  void setInvitationType(int type) { data_.set("invitation_type", type); }
  int getMinimumDP() const { return whole("min_dp"); }  ///< a level
  void setMinDp(int level) { data_.set("min_dp", level); }
  int getFounderId() const { return whole("founder_id"); }
  void setFounderId(int id) { data_.set("founder_id", id); }
  int getSolar() const { return whole("solar"); }
  void setSolar(int solar) { data_.set("solar", solar); }

  // The weekly competition and the record of fights
  int getWeekCurrentDP() const { return whole("alliance_week_dp"); }
  void setWeeklyDPPoints(int points) { data_.set("alliance_week_dp", points); }
  int getWeekCurrentRank() const { return whole("rank_week"); }
  void setWeeklyRank(int rank) { data_.set("rank_week", rank); }
  int64_t getWeekCompetitionTime() const { return time("days_till_week_award"); }  ///< its end

  const std::vector<AllianceMember>& getMembers() const { return members_; }
  int getMemberCount() const { return int(members_.size()); }
  int64_t getDpPoints() const;  ///< of all members together
  /// Null for a stranger; valid until the members change.
  AllianceMember* getMember(int id);
  void addMember(AllianceMember member) { members_.push_back(std::move(member)); }
  std::optional<AllianceMember> removeMember(int id);
  /// Whether there is room for a player of that domination level.
  bool admits(int dpLevel) const { return getMemberCount() < MAX_MEMBERS && dpLevel >= getMinimumDP(); }

  const std::vector<AllianceMember>& getRequests() const { return requests_; }
  int getNumRequests() const { return int(requests_.size()); }
  void addRequest(const Value& player) { requests_.emplace_back(player, getName()); }
  bool hasRequestFrom(int id) const;
  std::optional<AllianceMember> removeRequest(int id);

  /// The newest first; none until the board is loaded.
  const std::optional<std::vector<AllianceMessage>>& getMessages() const { return messages_; }
  void setMessages(const Value& messages);
  AllianceMessage addMessage(const Value& message);
  int numNewMessages() const;
  /// When a board was last looked at on this device, in server time.
  static int64_t getLastCheckTime();
  void markMessagesChecked() const;

  // No caller in the game.
  int getAllPVPDeaths() const { return whole("pvp_deaths"); }
  int getAllPVPKills() const { return whole("pvp_kills"); }
  int64_t getFoundingTime() const { return time("founding_data"); }
  int getNumAttacks() const { return whole("attacked_times"); }
  int getNumDefends() const { return whole("defended_times"); }
  int getNumFirstPlaces() const { return whole("first_places"); }
  int getNumSecondPlaces() const { return whole("second_places"); }
  int getNumThirdPlaces() const { return whole("third_places"); }
  std::string getTag() const { return text("tag"); }
  int getWeekPVPDeaths() const { return whole("pvp_deaths_week"); }
  int getWeekPVPKills() const { return whole("pvp_kills_week"); }

 private:
  std::vector<AllianceMember> members_, requests_;
  std::optional<std::vector<AllianceMessage>> messages_;
};

using AlliancePtr = std::shared_ptr<Alliance>;

}  // namespace quennary
