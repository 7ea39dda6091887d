#pragma once

#include <array>
#include <boost/asio/io_context.hpp>
#include <chrono>
#include <functional>
#include <memory>
#include <vector>

#include "base/random.h"
#include "server/net/acceptor.h"

namespace quennary::server {

/// What is wrong with the network between a client and the server.
struct NetworkConditions {
  /// When all that was sent so far has passed, in each direction.
  using Traffic = std::array<std::chrono::steady_clock::time_point, 2>;

  std::chrono::milliseconds delay{0};
  int64_t bytesPerSecond = 0;  ///< 0: as fast as it goes
  /// Connections with the same traffic share these bytes, as downloads and the game do at a player's home.
  std::shared_ptr<Traffic> traffic = std::make_shared<Traffic>();
  std::chrono::milliseconds stall{0}, stallEvery{0};  ///< nothing arrives for so long, again and again
  int64_t cutAfter = -1;                              ///< bytes until the connection breaks; -1: never
  bool split = false;                                 ///< everything arrives in small pieces, cut anywhere
  bool stalled = false;                               ///< nothing arrives until the conditions change
};

/// A proxy in front of one of the server's ports, only there for tests. Everything that clients send and get
/// goes through it, and each of its connections can be disturbed while it runs.
class Relay {
 public:
  Relay(boost::asio::io_context& io, const std::string& address, int behind, int preferredPort);
  ~Relay();
  int port() const { return acceptor_.port(); }

  /// Sets the conditions of the connection that the server sees coming from this port, or of all present and
  /// later ones with 0. Returns the number of connections affected.
  int set(int port, const NetworkConditions& conditions);
  void cut(int port);

 private:
  class Link;
  boost::asio::io_context& io_;
  int behind_;
  NetworkConditions conditions_;
  std::vector<std::weak_ptr<Link>> links_;
  Acceptor acceptor_;
};

}  // namespace quennary::server
