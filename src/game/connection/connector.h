#pragma once

#include <string>

#include "base/clock.h"
#include "base/signal.h"
#include "game/connection/smartfox_manager.h"

namespace quennary {

class SFSExtensionSender;

/// How an attempt to get into the game ended.
struct ConnectionStatusEvent {
  enum Status { LOGIN_OK, CONNECT_FAILED } status;
  Value data;  ///< the login's reply
};

/// Takes a player from the account's data to a login on the game server, shows how far it is, and says what
/// went wrong. It retries nothing by itself: the button of a failure's window reports CONNECT_FAILED, and
/// whoever listens calls connect() again.
class Connector {
 public:
  Connector(Clock& clock, SmartfoxManager& server, SFSExtensionSender& sender, ConnectionHost& host);

  Signal<const ConnectionStatusEvent&> status;

  /// With the account's data; without a server in it, the last one that had one counts.
  void connect(const Value& account);
  void disconnect() { server_.disconnect(); }
  bool connected() const { return server_.isConnected() && server_.isLoggedIn(); }

  // No caller in the game.
  /// Whether the last attempt failed or was lost, until the next one succeeds.
  bool isDisconnected() const { return isDisconnected_; }

 private:
  void onConnection(bool success, const std::string& error);
  void onConnectionLost(const std::string& reason);
  void onLogin(const Value& reply);
  void banned(double milliseconds);
  void report(const std::string& error, const std::string& details);
  void failed(const std::string& details);
  void askToRetry();
  std::function<void()> reportFailure();

  Clock& clock_;
  SmartfoxManager& server_;
  SFSExtensionSender& sender_;
  ConnectionHost& host_;
  Value account_;
  bool isDisconnected_ = false;
  Scope loginTimeout_;
  Scope scope_;
};

}  // namespace quennary
