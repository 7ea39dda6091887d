#pragma once

#include <boost/asio/io_context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "server/account/accounts.h"
#include "server/account/passwords.h"
#include "server/game/feature.h"
#include "server/game/signatures.h"
#include "server/game/tricks.h"
#include "server/net/line.h"
#include "server/players/players.h"
#include "server/rooms/rooms.h"
#include "server/rules/rules.h"
#include "server/settings/settings.h"
#include "server/space/world/world.h"

namespace quennary::server {

class Session;

/// The running game: everything a feature needs to carry out a request. All of it lives on one thread, on
/// which each step is short; what takes longer (passwords) goes elsewhere and comes back.
class Game {
 public:
  Game(boost::asio::io_context& io, const Rules& rules, const Settings& settings, Database& database);
  ~Game();

  boost::asio::io_context& io;
  const Rules& rules;
  const Settings& settings;
  Accounts accounts;
  Passwords passwords;
  Players players;
  Rooms rooms;
  World world;
  Signatures signatures;
  Tricks tricks;

  /// The time that all clients are told, in milliseconds since 1970.
  int64_t now() const;
  /// Lets time jump forward, to see what hours would bring.
  void passTime(int64_t milliseconds);

  /// Begins to talk to a client.
  void connect(std::shared_ptr<Line> line);
  void disconnect(Session& session);

  /// Brings a player into the game, whoever steers, and takes it out again.
  void enter(Player& player);
  void leave(Player& player);
  /// A client wants to be in a room, or in the sector that its ship is bound for.
  void join(Player& player, const Value& asked);

  /// Whether this account's player is in the game and connected from that place.
  bool plays(int64_t account, std::string_view place) const;
  /// The port at the other end of the player's connection, 0 without one.
  int portOf(int64_t account) const;

  /// Carries out a request, or refuses it: the one way in for clients and scripts alike. `signedValues` tells
  /// whether the sender has proved it.
  void perform(Player& player, std::string_view name, const Value& values, bool signedValues);

  /// What a feature keeps for the whole game; made when first asked for.
  template <class State>
  State& part() {
    auto& slot = parts_[typeid(State)];
    if (!slot) slot = std::make_shared<State>();
    return *static_cast<State*>(slot.get());
  }

 private:
  void beat();

  std::vector<std::shared_ptr<Session>> sessions_;
  std::unordered_map<std::type_index, std::shared_ptr<void>> parts_;
  boost::asio::steady_timer timer_;
  std::chrono::steady_clock::time_point nextBeat_;
  int64_t ahead_ = 0;
  uint64_t beats_ = 0;
};

}  // namespace quennary::server
