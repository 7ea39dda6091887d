#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "server/account/accounts.h"
#include "server/account/passwords.h"
#include "server/game/counting.h"
#include "server/game/events.h"
#include "server/game/feature.h"
#include "server/game/injected_faults.h"
#include "server/game/limits.h"
#include "server/game/signatures.h"
#include "server/players/players.h"
#include "server/rooms/rooms.h"
#include "server/rules/rules.h"
#include "server/settings/settings.h"
#include "server/space/world/world.h"

namespace quennary::server {

class Connection;
class Session;

/// The running game: everything a feature needs to carry out a request. All of it lives on one thread, on
/// which each step must be short; slow work (hashing passwords) runs on other threads.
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
  Limits limits;
  Rooms rooms;
  World world;
  Signatures signatures;
  InjectedFaults faults;

  /// The time that all clients are told, in milliseconds since 1970.
  int64_t now() const;
  /// Moves the server's clock forward, for tests.
  void passTime(int64_t milliseconds);
  /// The same, but the world plays through that time tick by tick, as fast as it can.
  void playTime(int64_t milliseconds);
  /// The same as when the computer sleeps: nothing runs meanwhile, and the clients aren't told.
  void sleep(int64_t milliseconds);
  /// While time is held, it only moves by the three above. Requests are still answered.
  void holdTime(bool held);

  /// Starts a session with a client.
  void connect(std::shared_ptr<Connection> connection);
  void disconnect(Session& session);
  /// Once the current step is over, stores the records of all players with waiting messages and then sends
  /// those. No client is therefore told of a change that a crash could still undo.
  void flushSoon();

  /// Brings a player into the game, with or without a client, and takes it out again.
  void enter(Player& player);
  void leave(Player& player);
  /// Handles a client's request to join a chat room or its ship's sector.
  void join(Player& player, const Value& asked);

  /// Whether this account's player is in the game and connected from that address.
  bool plays(int64_t account, std::string_view address) const;
  /// Whether this address may do such a thing now. Whoever sits at this machine needs no limit.
  bool admitAddress(const Limit& limit, std::string_view address);

  /// The port at the other end of the player's connection, 0 without one.
  int portOf(int64_t account) const;

  /// Carries out a request, or refuses it: the one way in for clients and scripts alike. `signedValues` tells
  /// whether its signature has been verified.
  void perform(Player& player, std::string_view name, const Value& values, bool signedValues);

  /// Hands an event to every feature that listens for its type; see game/events.h.
  template <class Event>
  void announce(const Event& event) {
    dispatch(typeid(Event), &event);
  }

  /// What a feature keeps in memory while the server runs; made when first asked for.
  template <class State>
  State& part() {
    auto& slot = parts_[typeid(State)];
    if (!slot) slot = std::make_shared<State>();
    return *static_cast<State*>(slot.get());
  }

 private:
  struct Ticker;
  void tick();
  void takeTick();
  void runRules();
  void ping();
  void flush();
  void dispatch(const std::type_info& type, const void* event);

  std::vector<std::shared_ptr<Session>> sessions_;
  std::unordered_map<std::type_index, std::shared_ptr<void>> parts_;
  std::unique_ptr<Ticker> ticker_;
  int64_t ahead_ = 0;
  uint64_t ticks_ = 0;
  bool flushPosted_ = false;
};

}  // namespace quennary::server
