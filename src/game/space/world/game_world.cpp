/*
 * Brings the own ship into a sector and runs the frame loop. onSetShip builds the ship or carries
 * it over, then waits for the background, for textures already loading and for those the sector
 * requires, in that order. Only then does the loop start and may queued entities be built. These
 * waits hang on loading_, so resetting it cancels an arrival that is under way.
 */
#include "game/space/world/game_world.h"

#include "display/engine.h"
#include "game/assets/textures/texture_library.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/core/loop.h"
#include "game/player/base_player.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/ships/player.h"
#include "game/space/sky/background.h"

namespace quennary {
namespace {

constexpr Duration kSlowUpdate = 500ms;

}  // namespace

SectorController* Global::getSector() { return world ? &world->sector : nullptr; }
Player* Global::getPlayer() { return world ? world->player.get() : nullptr; }
int Global::getPlayerID() { return getPlayer() ? getPlayer()->getId() : -1; }

GameWorld::GameWorld(Engine& engine)
    : scene(engine),
      sector(*Global::server, *Global::dispatcher),
      entities(engine),
      camera(engine, scene.cameraScene()),
      background(std::make_unique<Background>(engine, camera, scene.layer("background"))),
      effects(std::make_unique<SectorEffects>(engine, scene.layer("effects"))),
      engine_(engine),
      nextSlow_(engine.clock.now()) {
  Global::dispatcher->addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] {
    entities.changeLevel();
    effects->clear();
    cleared();
  });
  Global::server->addExtensionListener(scope_, "onSetShip",
                                       [this](const Value& news) { onSetShip(news["ship"]); });
  // Comes last, because the parts are given this world and may use its other members.
  parts_.make(*this, Global::features->rows<PartRow<GameWorld>>());
}

// Stands here because deleting Background and SectorEffects needs their full types, which the
// header only declares.
GameWorld::~GameWorld() = default;

void GameWorld::onSetShip(const Value& ship) {
  if (!sector.getCurrentGameRoom()) return;  // the player has left space, or has not been there yet
  Global::textures->clearUnused();
  // A record flagged "pvp" makes a new ship even if there is one. Otherwise the present ship is
  // kept and takes over the new id and values.
  if (!player || ship["pvp"].flag()) {
    entities.clear();
    // Frees the id in case another entity has been listed under it.
    entities.remove(Entity::idIn(ship));
    player = std::make_shared<Player>(engine_, ship);
    entities.addFromEntity(player);
    newShip_ = true;
  } else {
    entities.changeId(*player, Entity::idIn(ship));
    player->sync(ship);
  }
  camera.zoomStep(1);
  camera.unfreeze(player->position.toPoint());
  loading_.reset();
  background->changeLevel(sector.getCurrent());
  background->whenShown(
      loading_, [this] { Global::textures->whenLoaded(loading_, [this] { loadRequiredTextures(); }); });
}

void GameWorld::loadRequiredTextures() {
  const Sector& here = *sector.getCurrent();
  const SectorArt art{.storm = here.hasStorm,
                      .home = here.isHome(),
                      .outpostType = here.getOutpostType(),
                      .playerFaction = Global::basePlayer->getFactionId()};
  Global::textures->loadRequiredTextures(loading_, art, [this] { onLoadRequiredTextures(); });
}

void GameWorld::onLoadRequiredTextures() {
  if (!player) return;  // lost meanwhile; the next ship brings the way here again
  // A ship that was merely carried into another sector skips this block, as its loop is already
  // running.
  if (std::exchange(newShip_, false)) {
    camera.setPosition(player->position.toPoint());
    awake();
    player->setShip();
  }
  player->weapons.fitZoom();
  entities.activateAddEntity();
  entered();
}

void GameWorld::awake() {
  // The order of the tests matters: without a ship running_ stays false, so a later call can still
  // start the loop.
  if (!player || std::exchange(running_, true)) return;
  background->enableDisplay();
  Global::constloop->add(loop_, [this] { gameLoop(); });
}

void GameWorld::idle() {
  loop_.reset();
  running_ = newShip_ = false;
  background->disableDisplay();
  forget();
}

// Empties the world but leaves the loop running, unlike idle, which stops it first.
void GameWorld::forget() {
  loading_.reset();
  entities.clear();
  entities.clearAll();
  effects->clear();
  cleared();
}

void GameWorld::gameLoop() {
  // After a rest the slow frames catch up, one with each frame.
  const bool slow = engine_.clock.now() >= nextSlow_;
  if (slow) nextSlow_ += kSlowUpdate;
  entities.update(camera, slow);
  stepped(slow);
  effects->update(slow);
  if (player) {
    // Half of the remaining way in each frame: 80 away becomes 40, then 20, so the camera glides
    // after the ship.
    const Point way = (player->position.toPoint() - camera.position()) * 0.5f;
    camera.move(way.x, way.y);
  }
  background->update();
  camera.update();
}

}  // namespace quennary
