#pragma once

#include "game/windows/ui_window.h"

namespace quennary {

class Game;

/// Tells the player when the game server is gone, and leads back to it. A lost connection opens the account's
/// error window; its own window, with the way through a full new login, is for those who open() it.
class UIConnectionLost final : public UIWindow {
 public:
  explicit UIConnectionLost(Game& game);

 private:
  void build() override;

  Game& game_;
};

}  // namespace quennary
