#pragma once

#include <memory>

#include "server/control/relay.h"
#include "server/game/game.h"

namespace quennary::server {

/// The control line, with which tests make things happen: one command a line, as words or as a JSON list;
/// each is answered by one line of JSON. It is only there when asked for, and only on this machine, because
/// whoever reaches it may do anything.
class Control {
 public:
  Control(Game& game, int port, int gamePort, int webPort);
  int port() const { return acceptor_.port(); }
  int gamePort() const { return gameRelay.port(); }
  int webPort() const { return webRelay.port(); }

  /// Throws std::runtime_error with a message for whoever gave the command.
  Value perform(const std::vector<Value>& words);

  Game& game;
  Relay gameRelay, webRelay;

 private:
  class Client;
  Acceptor acceptor_;
};

}  // namespace quennary::server
