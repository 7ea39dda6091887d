#include "game/space/travel/jump_watch.h"

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/space/map/world_map.h"
#include "game/space/travel/jump_transition.h"
#include "game/space/world/game_world.h"
#include "game/windows/popups/alert.h"

namespace quennary {
namespace {

constexpr Duration kJumpPatience = 15s;

}  // namespace

JumpWatch::JumpWatch(GameWorld& world) : world_(world) {
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    waiting_.reset();
    word_.reset();
  });
  Global::dispatcher->addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] {
    if (Global::gamestate->isInState(GAMESTATE_SPACE) && Global::gamestate->isStateReady()) arriveLate();
  });
}

void JumpWatch::awaitArrival(const Sector& sector) {
  waiting_.reset();
  Global::engine->clock.after(waiting_, kJumpPatience, [this] {
    cancel();
    tell("jump_no_answer");
  });
  // The server has answered. Loading the new sector may take as long as it needs.
  world_.cleared.connect(waiting_, [this, wanted = sector.getName()] {
    const bool refused = world_.sector.getCurrent()->getName() != wanted;
    waiting_.reset();
    if (refused) world_.part<JumpTransition>().afterJump(word_, [this] { tell("jump_refused"); });
  });
}

/// On a slow line the answer can come after the player was told that there is none, while the ship flies
/// again. The state has to jump once more, as only the end of a jump tells the server that the ship is ready.
void JumpWatch::arriveLate() {
  waiting_.reset();
  word_.reset();
  Global::gamestate->setState(GAMESTATE_JUMP);
  Global::gamestate->setState(GAMESTATE_SPACE);
}

void JumpWatch::cancel() {
  waiting_.reset();
  world_.entities.activateAddEntity();
  Global::map->closeFullMap();
  world_.part<JumpTransition>().skip();
  if (!Global::gamestate->isInState(GAMESTATE_JUMP)) return;
  Global::gamestate->setState(GAMESTATE_SPACE);
  Global::gamestate->notifyStartSpaceProgress("donotcheckstates");
  Global::requests->setShipReady();
}

void JumpWatch::tell(std::string_view stem) {
  showAlert(word_, {.title = std::string(stem) + ".title", .description = std::string(stem) + ".desc"});
}

}  // namespace quennary
