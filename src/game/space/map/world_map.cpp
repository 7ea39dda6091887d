#include "game/space/map/world_map.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/travel/jump_transition.h"
#include "game/space/travel/jump_watch.h"
#include "game/space/world/game_world.h"
#include "game/windows/roots/ui_controller.h"

namespace quennary {
namespace {

constexpr char kArt[] = "galaxymap_dynamic";
constexpr Duration kCountsEach = 2s;

}  // namespace

WorldMap::WorldMap(Engine& engine) : engine_(engine) {
  Global::server->addExtensionListener(scope_, "onSectorInfo", [this](const Value& news) {
    if (screen_) screen_->updatePlayerCounts(news["sectors"]);
  });
  const auto refresh = [this](const SectorEvent& event) {
    if (screen_ && event.sector) screen_->refresh(*event.sector);
  };
  for (const auto notice :
       {SectorEvent::JUMPGATE_LOCKED, SectorEvent::JUMPGATE_DECODING_START, SectorEvent::JUMPGATE_OPEN})
    Global::dispatcher->addEventListener(scope_, notice, refresh);
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { closeFullMap(); });
  // A ship that comes without a jump, after a defeat or a lost connection, leaves no map open over it.
  Global::world->entered.connect(scope_, [this] {
    const bool here = Global::gamestate->isInState(GAMESTATE_JUMP);
    if (!screen_ || (jumping_ && here)) return;
    closeFullMap();
    if (here) showSpace();
  });
}

WorldMap::~WorldMap() = default;

void WorldMap::showFullMap() { open({}, {}); }

void WorldMap::showJumpMap(int price) {
  if (screen_ || Global::world->part<JumpTransition>().started()) return;
  jumps_ = true;
  Global::world->part<JumpTransition>().start([this, price] {
    open(
        [](const Sector& sector) {
          return sector.isClaimable() || sector.getOwnerFaction() == Global::basePlayer->getFactionId();
        },
        [this, price](const Sector& sector) {
          if (&sector == Global::world->sector.getCurrent().get()) return closedByPlayer();
          executeJumpTo(sector, price);
        });
  });
}

void WorldMap::showSelectMap(UIWorldMap::Open open, std::function<void(const Sector&)> selected) {
  this->open(std::move(open), [this, selected](const Sector& sector) {
    const auto tell = selected;  // this function goes with the map
    closeFullMap();
    tell(sector);
  });
}

void WorldMap::open(const UIWorldMap::Open& open, std::function<void(const Sector&)> picked) {
  if (!opening_.empty() || screen_) return;
  Global::sounds->play("32_jumpgate_betreten", SoundManager::FULL_VOLUME);
  Global::models->loadDynamicTexture(opening_, kArt, [this, open, picked] {
    opening_.reset();
    screen_ = make<UIWorldMap>(engine_, open);
    screen_->picked = picked;
    screen_->closed = [this] { closedByPlayer(); };
    Global::gpuUI->layer(UILayer::jump).add(screen_);
    engine_.motion.tween(jump_, screen_, 0.4).from("alpha", 0);
    Global::world->scene.enableBackgroundMode();
    Global::gamestate->setState(GAMESTATE_JUMP);
    Global::gpuUI->hideNormalUI();
    Global::requests->getSectorInfo();
    engine_.clock.every(opening_, kCountsEach, [] { Global::requests->getSectorInfo(); });
  });
}

void WorldMap::closeFullMap() {
  opening_.reset();
  jump_.reset();
  jumps_ = jumping_ = false;
  if (!screen_) return;
  std::exchange(screen_, nullptr)->removeFromParent();
  Global::world->scene.disableBackgroundMode();
  Global::gpuUI->showNormalUI();
  Global::sounds->play("33_jumpgate_verlassen", SoundManager::FULL_VOLUME);
}

void WorldMap::showSpace() {
  Global::gamestate->setState(GAMESTATE_SPACE);
  Global::gamestate->notifyStartSpaceProgress("donotcheckstates");
}

void WorldMap::closedByPlayer() {
  if (jumping_) return;
  const bool fromGate = jumps_;
  closeFullMap();
  Global::world->part<JumpTransition>().skip();
  showSpace();
  if (fromGate) Global::requests->setShipReady();
}

void WorldMap::executeJumpTo(const Sector& sector, int price) {
  if (std::exchange(jumping_, true)) return;
  if (screen_) screen_->showGoal(sector);
  Global::world->part<JumpTransition>().setJumpLabel(sector, "worldmap.transitiontest_out");
  Global::world->part<JumpWatch>().awaitArrival(sector);
  Global::gamestate->setState(GAMESTATE_SPACE);
  engine_.clock.after(jump_, 500ms, [this, id = sector.getId(), price] {
    Global::world->entities.deactivateAddEntity();
    Global::requests->useSectorJumpgate(id, price);
  });
}

void WorldMap::arrived() {
  if (!jumping_ || !screen_) return closeFullMap();
  jump_.reset();
  screen_->zoomOut();
}

}  // namespace quennary
