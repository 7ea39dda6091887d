#include "game/space/map/world_map.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/progress/achievements/achievements.h"
#include "game/settings/settings_controller.h"
#include "game/social/chat/ui_chat_main.h"
#include "game/social/raids/instance_mission_info.h"
#include "game/space/map/ui_world_map.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/ships/player.h"
#include "game/space/travel/jump_transition.h"
#include "game/space/travel/jump_watch.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/tutorial.h"
#include "game/windows/roots/ui_controller.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr char kArt[] = "galaxymap_dynamic";
constexpr Duration kCountsEach = 2s;
constexpr float kMapVolume = 0.8f;
constexpr Duration kSpaceFallsSilent = 1s;

constexpr Duration kMapHelpDelay = 1s;

void showMapHelpIfDue() {
  if (!Global::settingController->getData("general_showmaphelp")) return;
  if (!Achievements::get().isComplete("tutorial_fly_to_moonstone_sector")) return;
  UITutorial::get().show("galaxymap", true, true, false,
                         [] { Global::settingController->setMapHelpViewed(); });
}

}  // namespace

WorldMap::WorldMap(Engine& engine) : engine_(engine) { listen(); }

WorldMap::~WorldMap() = default;

void WorldMap::listen() {
  Global::server->addExtensionListener(scope_, "onSectorInfo", [this](const Value& news) {
    if (screen_) screen_->updatePlayerCounts(news["sectors"]);
  });
  // The sectors' records have heard of all this before the map does.
  const auto refresh = [this] {
    if (screen_) screen_->refresh();
  };
  Global::server->addExtensionListener(scope_, "onNewStorm", [refresh](const Value&) { refresh(); });
  Global::server->addExtensionListener(scope_, "onStormVanished", [refresh](const Value&) { refresh(); });
  for (const auto notice :
       {SectorEvent::JUMPGATE_LOCKED, SectorEvent::JUMPGATE_DECODING_START, SectorEvent::JUMPGATE_OPEN})
    Global::dispatcher->addEventListener(scope_, notice, refresh);
  for (const auto notice :
       {FactionAlertEvent::STARTED, FactionAlertEvent::ENDED_WIN, FactionAlertEvent::ENDED_LOST})
    Global::dispatcher->addEventListener(scope_, notice, refresh);
  for (const auto notice : {OutpostEvent::DESTROYED, OutpostEvent::CONSTRUCTION_FINISHED})
    Global::dispatcher->addEventListener(scope_, notice, [refresh](const OutpostEvent& event) {
      if (!event.outpost) return;
      if (const SectorPtr sector = Global::world->sector.getSector(event.outpost->data["sector"].view()))
        sector->setClaimFaction(event.outpost->getOwnerFaction());
      refresh();
    });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    closeFullMap();
    next_ = {};
  });
  // A ship that comes without a jump, after a defeat or a lost connection, leaves no map open over it.
  Global::world->entered.connect(scope_, [this] {
    const bool here = Global::gamestate->isInState(GAMESTATE_JUMP);
    if (!open_ || (jumping_ && here)) return;
    closeFullMap();
    if (here) showSpace();
  });
}

void WorldMap::setTutorial(std::string sector, const std::string& arrowText) {
  next_.tutorialSector = std::move(sector);
  if (!arrowText.empty()) next_.arrowText = arrowText;
}

bool WorldMap::begin(MapOpening::Mode mode) {
  if (open_ || jumping_) return false;
  open_ = true;
  mode_ = mode;
  return true;
}

void WorldMap::showFullMap() {
  if (!begin(MapOpening::Mode::view)) return;
  open({});
  playEntering();
}

void WorldMap::showJumpMap(int price) {
  auto& show = Global::world->part<JumpTransition>();
  if (show.started() || !begin(MapOpening::Mode::jump)) return;
  show.start([this, price] {
    if (!open_) return;
    const bool guided = !next_.tutorialSector.empty();  // then there is nothing to choose or to explain
    open([this, price](const Sector& sector) {
      if (&sector == Global::world->sector.getCurrent().get()) return closedByPlayer();
      executeJumpTo(sector, price);
    });
    engine_.clock.after(opening_, kMapHelpDelay, [this, guided] {
      if (!guided && !jumping_) showMapHelpIfDue();
    });
  });
  playEntering();
}

void WorldMap::showSelectMap(std::function<void(const Sector&)> selected, std::function<void()> closed) {
  if (!begin(MapOpening::Mode::select)) return;
  closed_ = std::move(closed);
  open([this, selected](const Sector& sector) {
    closeFullMap();
    showSpace();
    selected(sector);
  });
}

void WorldMap::open(std::function<void(const Sector&)> picked) {
  MapOpening opening = std::exchange(next_, {.arrowText = next_.arrowText});
  opening.mode = mode_;
  if (UIChatMain* const chat = UIChatMain::current()) chat->fullCloseTop();
  engine_.clock.after(opening_, kSpaceFallsSilent, [] { Global::sounds->stopAll(); });
  // Also while the art still loads. A lesson's map has no way back.
  engine_.stage->onEscape(opening_, [this, lesson = !opening.tutorialSector.empty()] {
    if (!lesson) closedByPlayer();
  });
  Global::models->loadDynamicTexture(opening_, kArt, [this, opening, picked] {
    screen_ = make<UIWorldMap>(engine_, opening);
    screen_->picked = picked;
    screen_->closed = [this] { closedByPlayer(); };
    Global::gpuUI->layer(UILayer::jump).add(screen_);
    engine_.motion.tween(opening_, screen_, 0.4).from("alpha", 0);
    Global::world->scene.enableBackgroundMode();
    if (Player* const ship = Global::getPlayer()) ship->disableInput();  // gamepads too
    Global::gamestate->setState(GAMESTATE_JUMP);
    Global::gpuUI->hideNormalUI();
    Global::requests->getSectorInfo();
    engine_.clock.every(opening_, kCountsEach, [] { Global::requests->getSectorInfo(); });
  });
}

void WorldMap::closeFullMap() {
  opening_.reset();
  jump_.reset();
  closed_ = nullptr;
  open_ = jumping_ = false;
  if (UIChatMain* const chat = UIChatMain::current()) chat->activateTopView();
  if (!screen_) return;
  std::exchange(screen_, nullptr)->removeFromParent();
  Global::world->scene.disableBackgroundMode();
  if (Player* const ship = Global::getPlayer()) ship->enableInput();
  Global::gpuUI->showNormalUI();
  playLeaving();
}

void WorldMap::playEntering() { Global::sounds->play("32_jumpgate_betreten", kMapVolume, 1); }

void WorldMap::playLeaving() const {
  if (!isSelectMap()) Global::sounds->play("33_jumpgate_verlassen", kMapVolume);
}

void WorldMap::showSpace() {
  Global::gamestate->setState(GAMESTATE_SPACE);
  Global::gamestate->notifyStartSpaceProgress("donotcheckstates");
}

void WorldMap::closedByPlayer() {
  if (!open_ || jumping_) return;
  const auto closed = std::move(closed_);
  closeFullMap();
  Global::world->part<JumpTransition>().skip();
  showSpace();
  if (mode_ == MapOpening::Mode::jump) Global::requests->setShipReady();
  if (closed) closed();
}

void WorldMap::executeJumpTo(const Sector& sector, int price) {
  if (std::exchange(jumping_, true)) return;
  if (sector.isHome()) Global::gpuUI->get<UIInstanceMissionInfo>().hide();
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
