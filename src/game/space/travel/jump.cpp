#include "game/space/travel/jump.h"

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/map/world_map.h"
#include "game/space/ships/player.h"
#include "game/space/travel/jump_transition.h"
#include "game/space/travel/travel.h"
#include "game/space/world/game_world.h"
#include "game/windows/popups/alert.h"

namespace quennary {
namespace {

constexpr Duration kUntilRequest = 500ms, kUntilRaid = 500ms, kJumpPatience = 15s;

}  // namespace

Jump::Jump(GameWorld& world) : world_(world), show_(world.part<JumpTransition>()) {
  Dispatcher& dispatcher = *Global::dispatcher;
  dispatcher.addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] { enterSector(); });
  dispatcher.addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    waiting_.clear();
    word_.reset();
    show_.skip();
    end();
  });
  // Neither the show nor a map that still loads may cover the loss of the ship.
  Global::gamestate->changed.connect(scope_, [this] {
    if (Global::gamestate->isInState(GAMESTATE_DEAD)) giveUp();
  });
  show_.jumpFinish.connect(scope_, [this] { end(); });
}

bool Jump::begin(Goal goal) {
  Player* const ship = world_.player.get();
  if (!ship || isUnderWay()) return false;
  Global::map->closeFullMap();
  goal_ = std::move(goal);
  stage_ = Stage::diving;
  Global::gamestate->setState(GAMESTATE_JUMP);
  ship->synced.connect(ship_, [this] {
    const bool isThere = world_.sector.getCurrent()->getName() == goal_.sector;
    if (goal_.isHomeJump && isThere) Global::getGroupController()->leaveCurrent();
  });
  return true;
}

bool Jump::start(Goal goal, const Entity* gate) {
  if (!begin(std::move(goal))) return false;
  world_.player->part<Travel>().prepareJumping(gate ? gate : world_.entities.getJumpgate());
  // In a fight the server only hides a ship that it knows to be at the gate.
  Global::requests->setShipNotReady();
  show_.start([this] { enterGate(); });
  return true;
}

void Jump::startAtOnce(Goal goal) {
  if (!begin(std::move(goal))) return;
  Global::requests->setShipNotReady();
  ask();
}

void Jump::enterGate() {
  if (stage_ != Stage::diving) return;  // the server has moved the ship meanwhile
  if (goal_.byMap) {
    stage_ = Stage::choosing;
    world_.player->part<Travel>().releaseKeys();
    return Global::map->openJumpMap();
  }
  const GroupPtr group = goal_.withGroup ? Global::getGroupController()->getCurrentGroup() : nullptr;
  if (!group) return ask();
  const std::string home = world_.sector.getHomeSectorName(), location = group->getJumpLocation();
  goal_.sector = location.empty() ? home : location;
  goal_.isHomeJump = goal_.sector == home;
  if (!group->isPvEInstance()) return ask();
  group->start();
  Global::engine->clock.after(request_, kUntilRaid, [this] { ask(); });
}

void Jump::choose(const Sector& sector) {
  if (stage_ != Stage::choosing) return;
  goal_.sector = sector.getName();
  ask();
}

void Jump::ask() {
  const SectorPtr sector = world_.sector.getSector(goal_.sector);
  if (!sector || sector == world_.sector.getCurrent()) return giveUp();
  stage_ = Stage::asked;
  Global::map->showGoal(*sector);
  show_.setJumpLabel(*sector, "worldmap.transitiontest_out");
  Clock& clock = Global::engine->clock;
  clock.after(request_, kUntilRequest, [this, id = sector->getId()] {
    world_.entities.deactivateAddEntity();
    Global::requests->useSectorJumpgate(id, goal_.price);
  });
  clock.after(request_, kJumpPatience, [this] {
    giveUp();
    tell("jump_no_answer");
  });
}

/// The server has no message that refuses a jump: it puts the ship back into its sector, or says nothing. It
/// can also answer after the player was told that there is no answer, or move a ship that has asked for
/// nothing.
void Jump::enterSector() {
  GameStartup& state = *Global::gamestate;
  const bool flies = state.isInState(GAMESTATE_SPACE) && state.isStateReady();
  if (!flies && !state.isInState(GAMESTATE_JUMP)) return;  // the player logs in, undocks or respawns
  const bool refused = stage_ == Stage::asked && world_.sector.getCurrent()->getName() != goal_.sector;
  request_.reset();
  word_.reset();
  stage_ = Stage::arriving;
  state.setState(GAMESTATE_JUMP);
  state.setState(GAMESTATE_SPACE);
  // What loads from now on has limits of its own. Without its ship a sector can't be played or left.
  SmartfoxManager& server = *Global::server;
  server.addExtensionListener(request_, "onSetShip", [this](const Value&) { request_.reset(); });
  Global::engine->clock.after(request_, kJumpPatience,
                              [&server] { server.getSFS().giveUp("the ship hasn't come into its sector"); });
  if (refused) afterJump(word_, [this] { tell("jump_refused"); });
}

void Jump::arrived() {
  if (stage_ != Stage::arriving || !Global::gamestate->isStateReady()) return;
  stage_ = Stage::emerging;
  Global::map->zoomOutFullMap();
  show_.continueJump();
}

void Jump::giveUp() {
  if (!isUnderWay() && !Global::map->isOpeningState()) return;
  if (stage_ == Stage::asked) world_.entities.activateAddEntity();
  show_.skip();
  Global::map->closeFullMap();
  if (Global::gamestate->isInState(GAMESTATE_JUMP)) {
    Global::gamestate->backToSpace();
    Global::requests->setShipReady();
  }
  end();
}

void Jump::end() {
  request_.reset();
  ship_.reset();
  stage_ = Stage::none;
  Global::map->closeFullMap();
  if (Player* const ship = world_.player.get()) ship->part<Travel>().finishJumping();
  for (const CallbackPtr<>& done : std::exchange(waiting_, {})) (*done)();
}

void Jump::afterJump(Scope& scope, std::function<void()> done) {
  if (!isUnderWay()) return done();
  waiting_.push_back(std::make_shared<Callback<>>(scope, std::move(done)));
}

void Jump::tell(std::string_view stem) {
  showAlert(word_, {.title = std::string(stem) + ".title", .description = std::string(stem) + ".desc"});
}

}  // namespace quennary
