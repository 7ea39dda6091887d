#pragma once

#include "game/connection/connector.h"
#include "game/connection/host.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"

namespace quennary {

class Engine;
class Game;

/// What the connection shows, and what it asks the game.
class GameHost final : public ConnectionHost {
 public:
  explicit GameHost(Game& game) : game_(game) {}

  void setStatus(const std::string& text, bool error) override;
  void displayLoadingScreen() override;
  void displayError(const std::string& title, const std::string& text, const std::string& button,
                    std::function<void()> pressed) override;
  void hideWindow() override;
  void displayLoginRefused() override;
  std::string translated(std::string_view key) const override;
  std::string timeToCountDown(int64_t milliseconds) const override;
  void callErrorLog(const std::string& error, const std::string& details) override;
  std::string installProvider() const override;
  void sessionRefused() override;
  void setSessionId(int64_t id) override;
  void setNews(const Value& news) override;
  void clearJoinedChannels() override;
  void connectToSF() override;

 private:
  Game& game_;
};

/// Owns the connection to the game server, the request catalogue and the connector.
struct GameConnection {
  GameConnection(Engine& engine, Game& game);
  ~GameConnection();

  GameHost host;
  SmartfoxManager server;
  SFSExtensionSender requests;
  Connector connector;

 private:
  Scope scope_;
};

}  // namespace quennary
