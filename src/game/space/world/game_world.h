#pragma once

#include <memory>

#include "base/clock.h"
#include "base/signal.h"
#include "game/space/combat/action_controller.h"
#include "game/space/objects/areas.h"
#include "game/space/ships/player.h"
#include "game/space/sky/background.h"
#include "game/space/world/camera.h"
#include "game/space/world/entity_controller.h"
#include "game/space/world/sector_controller.h"
#include "game/space/world/world_scene.h"

namespace quennary {

class Engine;
class StationUI;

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
  Background background;
  SectorEffects effects;
  ActionController actions;
  Areas areas;

  /// The own ship is there, and all that this sector needs is loaded.
  Signal<> entered;

  void idle();
  /// Nothing that was here is true any more: the player has left the game, and comes back in a new ship.
  void forget();
  bool isRunning() const { return running_; }
  /// The own ship is destroyed; the server sends the next one.
  void loseShip();

  /// The docked player's view, over a world that rests.
  void showStation(const Value& data);
  void hideStation();

 private:
  void onSetShip(const Value& ship);
  void onLoadRequiredTextures();
  void awake();
  void gameLoop();

  Engine& engine_;
  std::shared_ptr<StationUI> station_;
  Duration nextSlow_;
  bool running_ = false, newShip_ = false;
  Scope loop_, loading_, scope_;
};

}  // namespace quennary
