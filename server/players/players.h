#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <span>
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

/// One player of the game, steered by a client or by a script. Everything that lasts is in one value, the
/// record; the other members only matter while the player is in the game. Write into the record, or into any
/// list or object taken from it: changes are found and stored before the player's next message leaves.
class Player {
 public:
  Player(int64_t id, Value record) : id(id), origin(std::to_string(id)), record_(std::move(record)) {}

  const int64_t id;  ///< of the account, and owner in all records

  const Value& operator[](std::string_view key) const { return record_[key]; }
  const Value& record() const { return record_; }
  Value& record() { return record_; }
  void set(Text key, Value value) { record_.set(std::move(key), std::move(value)); }
  Value& entry(std::string_view key) { return record_.entry(key); }  ///< made when missing
  void erase(std::string_view key) { record_.erase(key); }

  void push(const Push& push) const {
    if (deliver) deliver(push);
  }
  /// Receives what is pushed; empty while the player is away.
  std::function<void(const Push& push)> deliver;
  /// Ends the connection of the player's client; empty without one.
  std::function<void()> disconnect;

  std::string nick;
  bool moderator = false;
  /// Whom limits on pestering others count for: the client's address, since anybody can have many guests. On
  /// this machine, and among scripted pilots, each is somebody else.
  std::string origin;
  int uid = 0;  ///< number in this run of the game, also that of the ship in space; 0 while away
  bool docked() const { return record_["docked"].flag(); }
  Sector* sector = nullptr;  ///< where the ship flies
  std::vector<Room*> rooms;
  std::string groupRoom;  ///< the end of the name of the fight group's chat, empty without a group
  int64_t mutedUntil = 0;

 private:
  friend class Players;
  Value record_;
  uint64_t stored_ = 0;  ///< fingerprint of the record as the database has it
};

/// Whether the player has an account. All others are pilots whom a script steers.
inline bool isHuman(const Player& player) { return player.id > 0; }

/// The players that are in the game or were needed lately, and the records that belong to no single player.
/// Records are read once and then live in memory. Whatever has changed is written in one transaction.
class Players {
 public:
  Players(Database& database, const Rules& rules);
  ~Players();

  /// The account's player; a new one starts with the record that the rules give its faction.
  Player& of(const Account& account, int64_t now);
  /// Whether of() would find a record. An account that nobody has played yet needs none.
  bool hasBegun(int64_t account) const;
  /// A player without an account, who is never stored.
  Player& createTransient(std::string_view nick, int faction);
  void forget(Player& player);

  Player* byId(int64_t id) const;  ///< only those in memory
  Player* byUid(int uid) const;
  Player* byNick(std::string_view nick) const;
  /// Those in the game now.
  const std::vector<Player*>& present() const { return present_; }
  void push(const Push& push) const;  ///< to all of them
  void enter(Player& player);
  void leave(Player& player);

  /// A lasting record that belongs to no single player ("alliances"), stored together with the players'. It
  /// starts as an empty object. Each of its entries is stored by itself, so it may have many.
  Value& shared(std::string_view name);
  /// The same for a record that no deal depends on: its changes are only stored by save().
  Value& sharedUntilSaved(std::string_view name);
  /// An id for a ship, robot, process or anything else that lasts: unique across players and restarts.
  int64_t newId();

  /// Writes the changes of these players and of the shared records. Throws when the database fails.
  void store(std::span<Player* const> players) { store(players, false); }
  /// Writes all changes, and drops from memory the players who are not in the game.
  void save();
  /// Which of the start records new players get: "new_player", or "test_player" for a rich one.
  std::string beginAs = "new_player";
  bool beginWithTutorial = true;
  void begin(Player& player, std::string_view as, int64_t now);
  /// Counts all lessons as done and puts a player who is still in the tutorial into the home sector.
  void skipTutorial(Player& player);

 private:
  struct SharedRecord {
    Value record;
    std::map<std::string, uint64_t, std::less<>> stored;  ///< fingerprints of the entries in the database
    bool waits = false;                                   ///< for save(), as comparing it may take long
  };
  void store(std::span<Player* const> players, bool everything);
  std::unique_ptr<Player> load(const Account& account, int64_t now);
  void renumber(Value& record);

  std::map<std::string, SharedRecord, std::less<>> shared_;
  Database& database_;
  const Rules& rules_;
  std::unordered_map<int64_t, std::unique_ptr<Player>> all_;
  std::vector<Player*> present_;
  int lastUid_;
  int64_t lastTransient_ = 0;
};

}  // namespace quennary::server
