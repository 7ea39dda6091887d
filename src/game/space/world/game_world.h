#pragma once

#include <memory>

#include "base/clock.h"
#include "base/signal.h"
#include "game/core/parts.h"
#include "game/space/world/camera.h"
#include "game/space/world/entity_controller.h"
#include "game/space/world/sector_controller.h"
#include "game/space/world/world_scene.h"

namespace quennary {

class Background;
class Engine;
class Player;
class SectorEffects;

/// The world in space, and the loop that moves it. There is one for the whole run; it rests while the player
/// is docked or away, and runs again as soon as the server has sent the own ship and the sector's pictures
/// are there.
class GameWorld {
 public:
  explicit GameWorld(Engine& engine);
  ~GameWorld();

  WorldScene scene;
  SectorController sector;
  EntityController entities;
  std::shared_ptr<Player> player;  ///< the own ship; none while docked or away
  Camera camera;
  const std::unique_ptr<Background> background;
  const std::unique_ptr<SectorEffects> effects;
  /// What a feature keeps with the world: `part<ActionController>()`.
  template <class Part>
  Part& part() const {
    return parts_.get<Part>();
  }

  /// The own ship is there, and all that this sector needs is loaded.
  Signal<> entered;
  /// Whatever happened in the sector no longer counts: the ship is in another one, or has left space.
  Signal<> cleared;
  /// Each frame, after the entities have moved and before the effects do; true once in half a second.
  Signal<bool> stepped;

  void idle();
  /// Nothing that was here is true any more: the player has left the game, and comes back in a new ship.
  void forget();
  bool isRunning() const { return running_; }

 private:
  void onSetShip(const Value& ship);
  void loadRequiredTextures();
  void onLoadRequiredTextures();
  void awake();
  void gameLoop();

  Engine& engine_;
  Duration nextSlow_;
  bool running_ = false, newShip_ = false;
  Parts<GameWorld> parts_;
  Scope loop_, loading_, scope_;
};

/// The row by which a feature keeps something with the world: `features.add(worldPart<Areas>())`. Its
/// constructor takes the GameWorld; Global::world isn't set yet by then.
template <class Part>
PartRow<GameWorld> worldPart() {
  return PartRow<GameWorld>::of<Part>();
}

}  // namespace quennary
