#pragma once

#include "base/scope.h"

namespace quennary {

class Game;

/// Tells the player when the game server is gone, and leads back to it.
class UIConnectionLost {
 public:
  explicit UIConnectionLost(Game& game);

 private:
  Scope scope_;
};

}  // namespace quennary
