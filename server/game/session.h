#pragma once

#include <boost/asio/steady_timer.hpp>
#include <memory>
#include <string>

#include "protocol/wire.h"
#include "server/net/connection.h"
#include "server/players/players.h"

namespace quennary::server {

class Game;

/// One client's connection to the game, from the handshake on. Reading is rate-limited, so a client that
/// floods the server waits and the others don't. Output is held back until the player's record is stored.
class Session final : public Connection::Listener, public std::enable_shared_from_this<Session> {
 public:
  Session(Game& game, std::shared_ptr<Connection> connection);
  ~Session() override;

  void start();
  void end(const std::string& why);
  /// Once a second: refills its budget of requests, and ends it when the client has been silent for too long.
  void second();

  const Connection& connection() const { return *connection_; }
  Player* player() const { return player_; }

  bool hasOutput() const { return !output_.empty(); }
  void sendOutput();

  void received(std::string_view bytes) override;
  void lost(const std::string& why) override;

 private:
  void send(const Push& push);
  void logOut();
  void work();
  void handle(const Message& message);
  void greet(const Value& greeting);
  void logIn(const Value& login);
  void refuse(const Value& reasons);
  void welcome(const Account& account);
  void call(const Value& request);
  void answer(int action, const Value& fields);

  Game& game_;
  std::shared_ptr<Connection> connection_;
  MessageReader reader_;
  std::string token_;
  std::string output_;
  Player* player_ = nullptr;
  double budget_;
  int silent_ = 0, mostSilent_;  ///< seconds
  int attempts_ = 0;
  bool ended_ = false;
  boost::asio::steady_timer pause_;
};

}  // namespace quennary::server
