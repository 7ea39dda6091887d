#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "rules/alliances.h"
#include "server/game/feature.h"

namespace quennary::server {

/// In an alliance's record: what those who have left it had earned in the week, by their member ids.
constexpr const char* kFormerPoints = "former_week_dp";

/// A handle to one alliance's stored record; false where there is none. The record alone says who is a
/// member. It keeps a summary of each, so that absent players need not be loaded. A player's own
/// "alliance_id", "alliance_name" and "alliance_status" are copies, which are right while it is in the game.
class Alliance {
 public:
  Alliance(Game& game, Value record) : record(std::move(record)), game_(&game) {}
  static Alliance byId(Game& game, int64_t id);
  /// Whatever the case of its letters.
  static Alliance byName(Game& game, std::string_view name);
  static Alliance of(Game& game, const Player& player);
  static std::vector<Alliance> all(Game& game);
  /// A new one, without members.
  static Alliance create(Game& game, std::string_view name, int faction);

  Value record;

  explicit operator bool() const { return record.isObject(); }
  int64_t id() const { return record["id"].integer(); }
  std::string name() const { return record["name"].text(); }

  // Members and those who ask to join are summaries, by their member ids.
  Value member(int64_t id) const { return record["members"][std::to_string(id)]; }
  Value request(int64_t id) const { return record["requests"][std::to_string(id)]; }
  /// 0 for a stranger.
  int statusOf(const Player& player) const;
  /// Whether there is room, and faction and level fit.
  bool admits(const Value& summary) const;
  void add(Value summary, int status = alliance_rules::kMember);
  /// Whoever leaves does so by their own id.
  void remove(int64_t id, int64_t by);
  void setStatus(int64_t id, int status);
  void dissolve();

  /// To the members who are in the game.
  void push(const Push& push, int leastStatus = alliance_rules::kMember) const;
  void post(int64_t sender, std::string_view text);
  void postNotice(int64_t sender, std::string_view key, std::string_view argument);

  int64_t stock(int item) const { return record["stock"][std::to_string(item)].integer(); }
  /// Takes with a negative amount. False, and nothing changes, when there is too little.
  bool changeStock(int item, int64_t amount);

  /// Of the week that has not been awarded yet. They are those of the alliance's domination bar.
  int64_t weeklyPoints() const;
  int weeklyRank() const;
  /// As clients read it.
  Value described() const;

 private:
  void announceMember(ServerMessage message, const Value& member) const;

  Game* game_;
};

/// Its record is about to be deleted.
struct AllianceDissolved {
  const Alliance& alliance;
};

/// The account's id. Scripted pilots get another number in each run, so they have one below 0 that lasts.
int64_t memberIdOf(const Player& player);
void numberPilot(Game& game, Player& pilot);
/// What an alliance keeps of a player.
Value summaryOf(Game& game, const Player& player);
/// The player of that summary if it is in the game, else null.
Player* presentMember(Game& game, const Value& summary);
/// A summary with the present values, and with "room" while the player is in the game.
Value describedMember(Game& game, const Value& summary);
/// Brings the copies in the player's record and on its ship up to date.
void copyMembership(Game& game, Player& player);
/// The caller's alliance, if the value at `place` names it and the caller has at least that status.
Alliance ownAlliance(Call& call, int place, int leastStatus = alliance_rules::kMember);
/// Lets a player in who has asked, and tells the leaders.
bool acceptRequest(Alliance& alliance, int64_t id);
/// Gives the alliance a finished battlestar behind a locked gate, unless somebody has built in that sector.
void grantStronghold(Game& game, const Alliance& alliance, Sector& sector);

}  // namespace quennary::server
