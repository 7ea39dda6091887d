#pragma once

namespace quennary {

/// What the player's record needs to know of the world, which it may not include. The shell provides it
/// through the dispatcher.
struct Whereabouts {
  bool inHomeSector = false;
};

}  // namespace quennary
