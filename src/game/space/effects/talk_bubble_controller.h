#pragma once

#include <string_view>

#include "base/scope.h"
#include "base/signal.h"
#include "game/space/world/entity_kind.h"

namespace quennary {

class GameWorld;

/// Shows what is said in public over the ship that says it: the chat lines of pilots, and the comments of
/// mission ships. One of them serves all ships of the world.
class TalkBubbleController {
 public:
  explicit TalkBubbleController(GameWorld& world);

 private:
  void show(int shipId, EntityKind speakers, std::string_view message);

  GameWorld& world_;
  Scope scope_;
  Signal<int> speaks_;  ///< a ship's next words take the place of its last ones
};

}  // namespace quennary
