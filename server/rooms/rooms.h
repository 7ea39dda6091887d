#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/value.h"
#include "server/game/limits.h"
#include "server/players/players.h"

namespace quennary::server {

/// Players who receive each other's messages: a chat channel, or everybody who flies in one sector.
class Room {
 public:
  int id = 0;
  std::string name;
  bool game = false;     ///< a sector
  bool lasting = false;  ///< stays when the last one leaves
  int most = 5000;
  int opener = 0;  ///< uid of the player who created it, until somebody joins
  std::vector<Player*> users;

  Value described() const;
  void push(const Push& push, const Player* except = nullptr) const;
};

/// The rooms of the zone, with what the protocol tells about them. Who may come into a chat follows from its
/// name; the game itself moves players into the rooms of sectors.
class Rooms {
 public:
  Rooms(const Players& players, Limits& limits) : players_(players), limits_(limits) {}

  Room& open(std::string_view name, bool game, bool lasting);
  Room* find(std::string_view name) const;
  Room* find(int id) const;
  /// Those that always exist and the player's private ones, for a login. There may be any number of others: a
  /// client that wants one of them asks to open it, and is told of it.
  Value described(const Player& player) const;

  /// Tells the player who else is there, and those who are there about the player.
  void join(Player& player, Room& room);
  void leave(Player& player, Room& room);
  void leaveAll(Player& player);

  /// Requests of clients. They are refused with the protocol's error codes.
  void askToJoin(Player& player, const Value& asked, int64_t now);
  void askToOpen(Player& player, const Value& asked, int64_t now);
  /// Returns the other player whom a private message has reached, else null.
  Player* say(Player& player, const Value& message, int64_t now);

  /// Private rooms are called after their pilots. Clients rename them in the same way.
  void rename(std::string_view pilot, std::string_view name);
  void sayIn(Room& room, const Player& speaker, const std::string& text);
  /// Takes the player out of the channels that are no longer meant for them, as after leaving an alliance.
  void leaveForbidden(Player& player);

 private:
  void close(Room& room);
  /// Whether the name is one that this player's client needs: clients can't make up others.
  bool mayOpen(const Player& player, std::string_view name) const;
  /// News of a private room is for its two pilots.
  void tell(const Room& room, const Push& push) const;
  /// Rooms of this player that nobody ever joined.
  std::vector<Room*> unused(const Player& player) const;

  std::vector<std::unique_ptr<Room>> rooms_;
  int lastId_ = 0;
  const Players& players_;
  Limits& limits_;
};

/// Whether the name of a chat channel is meant for this player.
bool mayChatIn(const Player& player, std::string_view room);
Value describedUser(const Player& player);

}  // namespace quennary::server
