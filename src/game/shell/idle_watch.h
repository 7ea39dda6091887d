#pragma once

#include "base/clock.h"

namespace quennary {

class Engine;
class Game;

/// Takes players out of the game who have not touched anything for ten minutes, so that their ships are not
/// left to others, and lets them back in with one press.
class IdleWatch {
 public:
  IdleWatch(Engine& engine, Game& game);
  /// Out of a pause in which nobody could touch the game.
  void comeBack(Duration away);

 private:
  void check();
  void ask();

  Game& game_;
  Scope scope_;
};

}  // namespace quennary
