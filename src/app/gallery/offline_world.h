#pragma once

#include <memory>

namespace quennary {

class Container;
class Engine;

/// The game's real world with an own ship in it, but without a server or a HUD: what a server would say on
/// arrival is made up here. It needs the game's content, and shows itself in `holder`, which has to have the
/// stage's coordinates.
class OfflineWorld {
 public:
  OfflineWorld(Engine& engine, Container& holder);
  ~OfflineWorld();

  /// Once in every frame.
  void advance(double seconds);

 private:
  struct Services;
  std::unique_ptr<Services> services_;
};

}  // namespace quennary
