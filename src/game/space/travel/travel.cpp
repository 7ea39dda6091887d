#include "game/space/travel/travel.h"

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/debug.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/effects/combat_text_manager.h"
#include "game/space/hud/boosters/mobile_booster.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr double kFlightSeconds = 2;
constexpr int kReportLead = 100;  // milliseconds
constexpr Duration kGateRetry = 500ms, kDropTextEach = 500ms;
constexpr Duration kAfterburnerPatience = 10s;
constexpr Vector2D kAboveGate{0, -20};

Jump& jump() { return Global::world->part<Jump>(); }
std::string home() { return Global::world->sector.getHomeSectorName(); }

}  // namespace

Travel::Travel(Player& ship) : ship_(ship) {
  Scope& scope = ship.lifetime();
  Global::server->addExtensionListener(scope, "onAfterburnerUsed", [this](const Value& news) {
    if (news["ship_server_id"].number() == ship_.getId())
      startAfterBurnerMove(news["x"].number(), news["y"].number());
  });
  // The jump would have followed the group.
  Global::dispatcher->addEventListener(scope, FightGroupEvent::PLAYER_LEAVE_GROUP,
                                       [this] { startJumpAfterAfterburnerArrival.clear(); });
  ship.stoppedMoving.connect(scope, [this] { useJumpgate(); });
  Global::world->cleared.connect(scope, [this] {
    prepareSectorSync();
    pending_.reset();
    startJumpAfterAfterburnerArrival.clear();
    unreported_ = false;
    stopAfterburn();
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
  if (jump().isUnderWay()) return;
  const Vector2D target = entity.position + offset;
  if (autoJumpStart)
    return warpAndJump(target, {.sector = std::move(jumpSector), .withGroup = true}, std::move(onFinish));
  report(target);
  fly(target, Ease::quadInOut, std::move(onFinish));
}

void Travel::warpAndJump(Vector2D target, Jump::Goal goal, Finish onFinish) {
  unreported_ = true;
  fly(target, Ease::quadIn, [goal = std::move(goal), onFinish = std::move(onFinish)] {
    jump().start(goal);
    if (onFinish) onFinish();
  });
}

void Travel::withGate(std::function<void(const Entity& gate)> fly) {
  jump().afterJump(pending_, [this, fly = std::move(fly)] {
    if (const Entity* const gate = Global::world->entities.getJumpgate()) return fly(*gate);
    ship_.engine().clock.after(pending_, kGateRetry, [this, fly] { withGate(fly); });
  });
}

void Travel::startWarpToJumpgate(bool autoJumpStart, std::string jumpSector, bool sendToAll,
                                 Finish onFinish) {
  withGate([=, this](const Entity& gate) {
    if (!sendToAll) return startWarpTo(gate, autoJumpStart, jumpSector, {}, onFinish);
    if (autoJumpStart) startJumpAfterAfterburnerArrival = jumpSector;
    startWarpToPosition(int(gate.position.x), int(gate.position.y));
    // Or a flight that the server has refused would make some later one end in a jump.
    ship_.engine().clock.after(pending_, kAfterburnerPatience,
                               [this] { startJumpAfterAfterburnerArrival.clear(); });
  });
}

void Travel::startWarpToPosition(int x, int y) {
  // The server would move the ship away from the gate, and then refuse the jump.
  if (!jump().isUnderWay()) Global::requests->useAfterburner(x, y);
}

void Travel::startAfterBurnerMove(int x, int y) {
  // A late answer must not end the flight to a gate either. The jump reports where the ship is.
  if (jump().isUnderWay() || unreported_) return;
  const Vector2D target{double(x), double(y)};
  report(target);
  fly(target, Ease::quadInOut, [this] {
    const std::string sector = std::exchange(startJumpAfterAfterburnerArrival, {});
    if (!sector.empty()) jump().start({.sector = sector});
  });
}

void Travel::stopAfterburn() {
  if (!jump().isUnderWay()) return finishJumping();
  flight_.reset();
  showThrust(false);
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

void Travel::startGroupJump(bool homeJump, std::string staticSector, int price) {
  // A ship that flies to the gate already goes where the group does by then, at the price that was agreed on.
  if (!Global::getGroupController()->hasGroup() || unreported_) return;
  Jump::Goal goal{.price = price, .withGroup = !homeJump};
  if (homeJump) {
    goal.sector = staticSector.empty() ? home() : std::move(staticSector);
    goal.isHomeJump = goal.sector == home();
  }
  // A hit on the way to the gate can keep the ship here, and then the cargo stays aboard.
  withGate([this, goal](const Entity& gate) {
    warpAndJump(gate.position, goal, [this, drops = goal.price <= 0] {
      if (drops) dropAllCargo();
    });
  });
}

void Travel::startJumpHome(bool animate, bool noLeave, int jumpCost) {
  if (animate) return startGroupJump(true);
  jump().start({.sector = home(), .price = jumpCost, .isHomeJump = !noLeave});
}

void Travel::startJumpSectorByName(const std::string& toSectorName, const std::string& fromSectorName) {
  jump().start({.sector = toSectorName},
               Global::world->entities.getJumpgateFromToSectorName(toSectorName, fromSectorName));
}

void Travel::prepareJumpgateUse(int sector, int costs) {
  const SectorPtr goal = Global::world->sector.getSectorByID(sector);
  prepared_ = {.sector = goal ? goal->getName() : home(), .price = costs};
  if (ship_.movement().isMoving())
    ship_.movement().stop();
  else
    useJumpgate();
}

void Travel::useJumpgate() {
  if (!prepared_) return;
  ship_.targeter.unsetTarget();
  jump().startAtOnce(*std::exchange(prepared_, std::nullopt));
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

void Travel::finishJumping() {
  flight_.reset();
  showThrust(false);
  if (unreported_) report(ship_.position);
  giveControls();
}

}  // namespace quennary
