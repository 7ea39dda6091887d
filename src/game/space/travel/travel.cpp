#include "game/space/travel/travel.h"

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/debug.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/player/base_player.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/effects/combat_text_manager.h"
#include "game/space/hud/boosters/mobile_booster.h"
#include "game/space/map/world_map.h"
#include "game/space/ships/player.h"
#include "game/space/travel/jump_transition.h"
#include "game/space/travel/jump_watch.h"
#include "game/space/world/game_world.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr double kFlightSeconds = 2;
constexpr int kReportLead = 100;  // milliseconds
constexpr Duration kGateRetry = 500ms, kDropTextEach = 500ms, kInstanceDelay = 500ms;
constexpr Duration kAfterburnerPatience = 10s;
constexpr Vector2D kAboveGate{0, -20};

std::string homeSectorName() {
  const SectorPtr home = Global::world->sector.getHomeSector();
  return home ? home->getName() : "";
}

}  // namespace

Travel::Travel(Player& ship) : ship_(ship) {
  Scope& scope = ship.lifetime();
  Global::server->addExtensionListener(scope, "onAfterburnerUsed", [this](const Value& news) {
    if (news["ship_server_id"].number() == ship_.getId())
      startAfterBurnerMove(news["x"].number(), news["y"].number());
  });
  ship.stoppedMoving.connect(scope, [this] { useJumpgate(); });
  Global::world->cleared.connect(scope, [this] {
    prepareSectorSync();
    pending_.reset();
    startJumpAfterAfterburnerArrival.clear();
    unreported_ = false;
    stopAfterburn();
  });
  ship.synced.connect(scope, [this] {
    if (std::exchange(isHomeJump, false)) Global::getGroupController()->leaveCurrent();
  });
  ship.ended.connect(scope, [this] {
    flight_.reset();
    pending_.reset();
    giveControls();
  });
}

void Travel::takeControls() {
  ship_.onAutopilot = true;
  ship_.movement().block(true);
  keys_.reset();
  Global::keyboard->lock(keys_);
  if (const auto wheel = Global::gpuUI->existing<UIMobileBooster>()) wheel->disableSteering();
}

void Travel::giveControls() {
  if (!std::exchange(ship_.onAutopilot, false)) return;
  ship_.movement().block(false);
  keys_.reset();
  if (const auto wheel = Global::gpuUI->existing<UIMobileBooster>()) wheel->enableSteering();
}

void Travel::showThrust(bool on) {
  ship_.display().afterburn(on);
  if (on)
    ship_.display().startMovement();
  else
    ship_.display().stopMovement();
}

void Travel::report(Vector2D place) {
  unreported_ = false;
  Global::requests->moveShipTo(int(place.x), int(place.y), Global::server->getServerTime() + kReportLead, 1);
}

void Travel::fly(Vector2D target, Curve ease, Finish arrived) {
  takeControls();
  ship_.movement().steerTo(FrameAngle::radToFrame((target - ship_.position).toRotation()));
  showThrust(true);
  flight_.reset();
  ship_.engine()
      .motion.tween(flight_, kFlightSeconds)
      .to(ship_.position.x, target.x)
      .to(ship_.position.y, target.y)
      .ease(ease)
      .then([this, arrived = std::move(arrived)] {
        showThrust(false);
        giveControls();
        if (arrived) arrived();
      });
}

void Travel::startWarpTo(const Entity& entity, bool autoJumpStart, std::string jumpSector, Vector2D offset,
                         Finish onFinish) {
  if (ship_.isDisposed()) return Debug::callErrorLog("startwarpto on not ready ship ");
  if (Global::world->part<JumpTransition>().started()) return;
  nextJumpStartSector = std::move(jumpSector);
  const Vector2D target = entity.position + offset;
  if (!autoJumpStart) {
    report(target);
    return fly(target, Ease::quadInOut, std::move(onFinish));
  }
  unreported_ = true;
  fly(target, Ease::quadIn, [this, onFinish = std::move(onFinish)] {
    startJump([this] { chooseDestination(); });
    if (onFinish) onFinish();
  });
}

void Travel::startWarpToJumpgate(bool autoJumpStart, std::string jumpSector, bool sendToAll,
                                 Finish onFinish) {
  const Entity* const gate = Global::world->entities.getJumpgate();
  if (!gate) {
    ship_.engine().clock.after(pending_, kGateRetry, [=, this] {
      startWarpToJumpgate(autoJumpStart, jumpSector, sendToAll, onFinish);
    });
    return;
  }
  if (!sendToAll) return startWarpTo(*gate, autoJumpStart, std::move(jumpSector), {}, std::move(onFinish));
  if (autoJumpStart) startJumpAfterAfterburnerArrival = std::move(jumpSector);
  startWarpToPosition(int(gate->position.x), int(gate->position.y));
  // Or a flight that the server has refused would make some later one end in a jump.
  ship_.engine().clock.after(pending_, kAfterburnerPatience,
                             [this] { startJumpAfterAfterburnerArrival.clear(); });
}

void Travel::startWarpToPosition(int x, int y) {
  // The server would move the ship away from the gate, and then refuse the jump.
  if (!Global::world->part<JumpTransition>().started()) Global::requests->useAfterburner(x, y);
}

void Travel::startAfterBurnerMove(int x, int y) {
  // A late answer must not end the flight to a gate either. The jump reports where the ship is.
  if (Global::world->part<JumpTransition>().started() || unreported_) return;
  const Vector2D target{double(x), double(y)};
  report(target);
  fly(target, Ease::quadInOut, [this, sector = std::exchange(startJumpAfterAfterburnerArrival, {})] {
    if (!sector.empty()) startJump([this, sector] { jumpTo(sector); });
  });
}

void Travel::stopAfterburn() {
  flight_.reset();
  showThrust(false);
  if (Global::world->part<JumpTransition>().started()) return;
  if (unreported_) report(ship_.position);
  giveControls();
}

void Travel::dropAllCargo() {
  Duration delay = 0ms;
  for (const CargoItem& item : ship_.cargo.requestDropAll()) {
    if (item.amount == 0) continue;
    delay += kDropTextEach;
    ship_.engine().clock.after(pending_, delay,
                               [this, item] { ship_.alerter().cargo(item.name, -item.amount); });
  }
}

void Travel::startGroupJump(bool homeJump, std::string staticSector) {
  groupJumpIsHomeSector = homeJump;
  groupJumpIsStaticSector = std::move(staticSector);
  if (!Global::getGroupController()->hasGroup()) return;
  startWarpToJumpgate();
  dropAllCargo();
}

void Travel::startJumpHome(bool animate, bool noLeave, int jumpCost) {
  if (animate) return startGroupJump(true);
  if (!noLeave) isHomeJump = true;
  startJump([this, jumpCost] { jumpTo(homeSectorName(), jumpCost); });
}

void Travel::startJumpSectorByName(const std::string& toSectorName, const std::string& fromSectorName) {
  startJump([this, toSectorName] { jumpTo(toSectorName); }, toSectorName, fromSectorName);
}

void Travel::startJump(Finish finish, const std::string& to, const std::string& from) {
  Global::requests->setShipNotReady();
  Global::world->part<JumpTransition>().start(std::move(finish), true, to, from);
}

void Travel::chooseDestination() {
  const GroupPtr group = Global::getGroupController()->getCurrentGroup();
  if (!group) return jumpTo(nextJumpStartSector);
  std::string sector = groupJumpIsHomeSector ? groupJumpIsStaticSector : group->getJumpLocation();
  if (sector.empty()) sector = homeSectorName();
  if (sector == homeSectorName()) isHomeJump = true;
  if (groupJumpIsHomeSector || !group->isPvEInstance()) return jumpTo(sector);
  group->start();
  ship_.engine().clock.after(pending_, kInstanceDelay, [this, sector] { startPvEInstanceJump(sector); });
}

void Travel::jumpTo(const std::string& sectorName, int price) {
  if (const SectorPtr sector = Global::world->sector.getSector(sectorName))
    Global::map->executeJumpTo(*sector, price);
  else
    Global::world->part<JumpWatch>().cancel();
}

void Travel::startPvEInstanceJump(const std::string& sectorName) {
  const SectorPtr sector = Global::world->sector.getSector(sectorName);
  if (!sector) return Global::world->part<JumpWatch>().cancel();
  Global::gamestate->setState(GAMESTATE_SPACE);
  Global::world->part<JumpTransition>().setJumpLabel(*sector, "worldmap.transitiontest_out");
  Global::world->part<JumpWatch>().awaitArrival(*sector);
  ship_.engine().clock.after(pending_, kInstanceDelay, [id = sector->getId()] {
    Global::world->entities.deactivateAddEntity();
    Global::requests->useSectorJumpgate(id, -1);
  });
}

void Travel::prepareJumpgateUse(int sector, int costs) {
  prepared_ = {sector, costs};
  if (ship_.movement().isMoving())
    ship_.movement().stop();
  else
    useJumpgate();
}

void Travel::useJumpgate() {
  const std::optional<PreparedJump> jump = std::exchange(prepared_, std::nullopt);
  if (!jump) return;
  ship_.targeter.unsetTarget();
  // The balance follows the server's message, so that a refused jump shows no payment.
  Global::requests->useSectorJumpgate(jump->sector, jump->costs);
}

void Travel::prepareJumping(const Entity* jumpgate) {
  flight_.reset();
  showThrust(false);
  takeControls();
  if (!jumpgate) return Debug::callErrorLog("prepare jumping failed:jumpgate:none");
  const Vector2D target = jumpgate->position + kAboveGate;
  report(target);      // the server lets only a ship at the gate jump
  unreported_ = true;  // it stops short of that if the show is skipped
  ship_.engine()
      .motion.tween(flight_, kFlightSeconds)
      .to(ship_.position.x, target.x)
      .to(ship_.position.y, target.y);
}

void Travel::finishJumping() { stopAfterburn(); }

}  // namespace quennary
