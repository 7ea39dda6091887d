#pragma once

namespace quennary {

/// What the player's record needs to know of the own ship, as it may not include the world. The shell
/// provides it through the dispatcher.
struct Whereabouts {
  bool inHomeSector = false;
};

}  // namespace quennary
