#include "game/space/travel/warp_to_player.h"

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/core/debug.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/notifications.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/ships/player.h"
#include "game/space/travel/training_sector_alert.h"
#include "game/space/travel/travel.h"
#include "game/space/world/game_world.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

// The ships of a sector are created a few in each frame, so on a slow device the pilot appears late.
constexpr int kMostLooksForPilot = 20;
// An unanswered or refused launch is asked for again.
constexpr int kChecksBetweenLaunches = 10;

}  // namespace

void WarpToPlayerAutomation::start(const Value& pilot) {
  exit();
  const SectorPtr sector = Global::getSector()->getSectorByID(pilot["room"].number(-1));
  if (!sector)
    return Global::basePlayer->part<NotificationController>().show(
        Global::_ln("directlogin.unreachable.text"));
  Global::getGroupController()->leaveCurrent();  // or the gate would lead to where the group goes
  targetName = pilot["nick"].text();
  targetSector = sector->getName();
  isOnTheWay = false;
  wasInSpace_ = false;
  looks_ = checksDocked_ = 0;
  isReadyAfterJump = Global::getPlayer() && Global::getSector()->getCurrent() == sector;
  Clock& clock = Global::engine->clock;
  Global::dispatcher->addEventListener(running_, BasePlayerEvent::CLEANUP, [this] { exit(); });
  Global::dispatcher->addEventListener(running_, ReadyEvent::CLIENT_READY, [this, &clock] {
    isReadyAfterJump = false;
    clock.after(running_, 1600ms, [this] { isReadyAfterJump = true; });
  });
  clock.every(running_, 500ms, [this] { check(); });
  check();
}

void WarpToPlayerAutomation::check() {
  if (!Global::gamestate->isStateReady()) return;
  if (Global::gamestate->isInState(GAMESTATE_STATION)) {
    if (wasInSpace_)
      exit();
    else if (checksDocked_++ % kChecksBetweenLaunches == 0)
      Global::requests->leaveStation();
    return;
  }
  const Player* const ship = Global::getPlayer();
  if (!ship || ship->isDisposed()) return;
  wasInSpace_ = true;
  if (Global::getSector()->getCurrent()->getName() != targetSector)
    leaveSector();
  else if (isReadyAfterJump)
    approach();
}

void WarpToPlayerAutomation::leaveSector() {
  isReadyAfterJump = false;
  if (std::exchange(isOnTheWay, true)) return;
  Global::gpuUI->get<UITrainingSectorAlert>().show("directlogin_help_alert");
  Global::engine->clock.after(running_, 1s, [this] {
    if (Player* ship = Global::getPlayer()) ship->part<Travel>().startWarpToJumpgate(true, targetSector);
  });
}

void WarpToPlayerAutomation::approach() {
  const Entity* const other = Global::world->entities.getNetPlayerByName(targetName);
  if (!other && ++looks_ < kMostLooksForPilot) return;
  exit();
  if (!other) return Debug::callErrorLog("direct login did not find player anymore: " + targetName);
  const Vector2D beside = other->position + Vector2D{50, 60};
  Global::engine->clock.after(Global::getPlayer()->lifetime(), 700ms,
                              [beside] { Global::requests->useAfterburner(int(beside.x), int(beside.y)); });
}

}  // namespace quennary
