#pragma once

#include <optional>

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "tests/game/live_connection.h"

namespace quennary {

/// A player whose record follows the local server.
class LivePlayer : public LiveConnection {
 protected:
  LivePlayer() {
    Global::dispatcher = &dispatcher;
    Global::server = &server;
    Global::requests = &sender;
    player.emplace(clock, host);
    server.addExtensionListener(scope, "onPlayerInfo", [this](const Value& information) {
      player->init(information);
      informed = true;
    });
  }
  ~LivePlayer() override {
    player.reset();
    Global::dispatcher = nullptr;
    Global::server = nullptr;
    Global::requests = nullptr;
  }

  /// Pushes a message, as if it had come from the server's rules.
  void tell(const std::string& message, const std::string& parameters) {
    remote.control("push me " + message + " " + parameters);
  }

  std::optional<BasePlayer> player;
};

}  // namespace quennary
