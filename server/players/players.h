#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "server/account/accounts.h"
#include "server/players/push.h"
#include "server/rules/rules.h"

namespace quennary::server {

class Database;
class Room;
class Sector;

/// One player of the game, whoever steers: a client, or a script without one. What lasts is one value, the
/// record; the rest only matters while the player is in the game.
class Player {
 public:
  Player(int64_t id, Value record) : id(id), record_(std::move(record)) {}

  const int64_t id;  ///< of the account, and owner in all records

  const Value& operator[](std::string_view key) const { return record_[key]; }
  const Value& record() const { return record_; }
  /// The record to write into. It is stored within the next moment.
  Value& change() {
    changed_ = true;
    return record_;
  }

  void push(const Push& push) const {
    if (hear) hear(push);
  }
  /// Takes what is pushed; empty while nobody steers.
  std::function<void(const Push& push)> hear;
  /// Ends the connection of whoever steers.
  std::function<void()> dismiss;

  std::string nick;
  bool moderator = false;
  int uid = 0;  ///< number in this run of the game, also that of the ship in space; 0 while away
  bool docked() const { return record_["docked"].flag(); }
  Sector* sector = nullptr;  ///< where the ship flies
  std::vector<Room*> rooms;
  std::string groupRoom;  ///< the end of the name of the fight group's chat, empty without a group
  int64_t mutedUntil = 0;

 private:
  friend class Players;
  Value record_;
  bool changed_ = false;
};

/// All players that somebody needed lately. Records are read once, live in memory, and are written behind a
/// moment after they changed, all in one go.
class Players {
 public:
  Players(Database& database, const Rules& rules);
  ~Players();

  /// The account's player; a new one starts with the record that the rules give its faction.
  Player& of(const Account& account, int64_t now);
  /// Somebody without an account, who is never stored.
  Player& stranger(std::string_view nick, int faction);
  void forget(Player& player);

  Player* byId(int64_t id) const;  ///< only those in memory
  Player* byUid(int uid) const;
  Player* byNick(std::string_view nick) const;
  /// Those in the game now.
  const std::vector<Player*>& present() const { return present_; }
  void enter(Player& player);
  void leave(Player& player);

  /// Writes what changed, and lets go of players who have left.
  void save();
  /// Which of the start records new players get: "new_player", or "test_player" for a rich one.
  std::string beginAs = "new_player";
  void begin(Player& player, std::string_view as, int64_t now) const;

 private:
  Database& database_;
  const Rules& rules_;
  std::unordered_map<int64_t, std::unique_ptr<Player>> all_;
  std::vector<Player*> present_;
  int lastUid_;
  int64_t lastStranger_ = 0;
};

}  // namespace quennary::server
