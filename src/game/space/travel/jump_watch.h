#pragma once

#include <string_view>

#include "base/scope.h"

namespace quennary {

class GameWorld;
class Sector;

/// Sees to it that every jump ends. The server has no message that refuses one: it puts the ship back into
/// its sector, or says nothing at all. Either way the player gets the controls back and is told why.
/// Reached as `Global::world->part<JumpWatch>()`.
class JumpWatch {
 public:
  explicit JumpWatch(GameWorld& world);

  /// To be called by whoever asks the server for a jump.
  void awaitArrival(const Sector& sector);
  /// Gives up the jump: closes the map and the show, and the ship flies on where it is.
  void cancel();

 private:
  void tell(std::string_view stem);
  void arriveLate();

  GameWorld& world_;
  Scope waiting_, word_, scope_;
};

}  // namespace quennary
