#pragma once

#include <boost/asio/steady_timer.hpp>
#include <memory>
#include <string>

#include "protocol/wire.h"
#include "server/net/line.h"
#include "server/players/players.h"

namespace quennary::server {

class Game;

/// One client's talk with the game, from the first greeting on. It reads no faster than its share allows: a
/// client that floods the server waits, the others don't.
class Session final : public Line::Listener, public std::enable_shared_from_this<Session> {
 public:
  Session(Game& game, std::shared_ptr<Line> line);
  ~Session() override;

  void start();
  void end(const std::string& why);
  /// Once a second: gives it a new share, and ends it when the client has been silent for too long.
  void second();

  const Line& line() const { return *line_; }
  Player* player() const { return player_; }

  void received(std::string_view bytes) override;
  void lost(const std::string& why) override;

 private:
  void work();
  void handle(const Message& message);
  void greet(const Value& greeting);
  void logIn(const Value& login);
  void refuse(const Value& reasons);
  void welcome(const Account& account);
  void call(const Value& request);
  void answer(int action, const Value& fields);

  Game& game_;
  std::shared_ptr<Line> line_;
  MessageReader reader_;
  std::string token_;
  Player* player_ = nullptr;
  double share_;
  int silent_ = 0, mostSilent_;  ///< seconds
  int attempts_ = 0;
  bool ended_ = false;
  boost::asio::steady_timer pause_;
};

}  // namespace quennary::server
