#include "game/space/robots/client_entity_controller.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/angles.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/space/effects/pieces/world_text.h"
#include "game/space/effects/reward_targets.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/ships/space_ship.h"
#include "game/space/world/game_world.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr Duration kMinersStay = 8s, kExperienceDelay = 600ms;

}  // namespace

ClientEntityController& clientEntities() { return Global::world->part<ClientEntityController>(); }

ClientEntityController::ClientEntityController(GameWorld& world) : world_(world) {
  world.entities.added.connect(scope_, [this](Entity& entity) {
    if (entity.is(EntityKind::player | EntityKind::netPlayer)) escort(*entity.asShip());
  });
  world.stepped.connect(scope_, [this](bool slow) {
    std::erase_if(drones_, [](const auto& drone) { return drone->isFinished(); });
    for (size_t i = 0; i < drones_.size(); ++i) drones_[i]->update(slow);
  });
  world.cleared.connect(scope_, [this] { drones_.clear(); });
  Global::dispatcher->addEventListener(
      scope_, ActiveRobotEvent::TIME_IS_OVER, [this](const ActiveRobotEvent& event) {
        ActiveRobots::remove(event.robotId);
        std::erase_if(drones_, [&](const auto& drone) { return drone->robot.getId() == event.robotId; });
      });
}

void ClientEntityController::escort(SpaceShip& ship) {
  ship.synced.connect(ship.lifetime(), [this, &ship] { setRobots(ship); });
  ship.shieldChanged.connect(ship.lifetime(), [this, &ship] { followShield(ship); });
  setRobots(ship);
}

void ClientEntityController::setRobots(SpaceShip& ship) {
  std::erase_if(drones_, [&](const auto& drone) { return drone->targetEntity() == &ship; });
  for (Robot& robot : ActiveRobots::of(ship)) {
    robot.setRemainingTime(int(std::min<int64_t>(robot.getRemainingTime(), INT32_MAX)));  // plans its warning
    const RobotKind kind = RobotType::of(robot).kind;
    if (kind == RobotKind::gun || kind == RobotKind::guard || kind == RobotKind::brain) addRobot(ship, robot);
  }
  followShield(ship);
}

void ClientEntityController::followShield(SpaceShip& ship) {
  for (const Robot& robot : ActiveRobots::of(ship, RobotKind::repair)) {
    if (!ship.hasFullShield())
      addRobot(ship, robot);
    else if (ClientRobot* const drone = getRobot(robot.getId()))
      drone->stopWorking();
  }
}

void ClientEntityController::addRobot(SpaceShip& ship, const Robot& robot, std::optional<Duration> stays) {
  if (ClientRobot* const drone = getRobot(robot.getId())) return drone->stay();
  drones_.push_back(std::make_unique<ClientRobot>(ship, robot, stays));
}

ClientRobot* ClientEntityController::getRobot(int robotId) const {
  for (const auto& drone : drones_)
    if (drone->targetEntity() && drone->robot.getId() == robotId) return drone.get();
  return nullptr;
}

ClientRobot* ClientEntityController::freeDrone(const Entity& ship, RobotKind kind) const {
  ClientRobot* last = nullptr;
  for (const auto& drone : drones_)
    if (drone->targetEntity() == &ship && drone->kind() == kind && !drone->tactic->active) last = drone.get();
  return last;
}

void ClientEntityController::doRobotAction(const Entity& ship, RobotAction action,
                                           const RobotActionData& data) {
  for (const auto& drone : drones_)
    if (drone->targetEntity() == &ship) drone->doAction(action, data);
}

void ClientEntityController::mine(SpaceShip& ship, const Entity& rock) {
  for (const Robot& robot : ActiveRobots::of(ship, RobotKind::mining)) addRobot(ship, robot, kMinersStay);
  ship.currentTargetID = rock.getId();
  doRobotAction(ship, RobotAction::mine);
}

void ClientEntityController::joinShot(const Action& shot) {
  const Entity* const ship = world_.entities.getEntity(shot.targeterId);
  if (!ship) return;
  const Entity* const target = shot.missed ? nullptr : world_.entities.getEntity(shot.targetId);
  for (Robot& robot : ActiveRobots::of(*ship, RobotKind::gun)) {
    ClientRobot* const drone = getRobot(robot.getId());
    const bool joins = robot.isActive();
    robot.setActive(!joins);
    if (!drone || !joins) continue;
    const auto copy = std::make_shared<Action>(shot);
    copy->robot = robot.getId();
    world_.effects->add(copy);
    const double degrees = target ? (target->position - drone->position).toRotation() * MathUtils::RAD_TO_DEG
                                  : shot.missedFreeAngle;
    drone->doAction(RobotAction::target, {.rotation = degrees});
  }
}

void ClientEntityController::sendExperience(Vector2D from, std::string text) {
  Global::engine->clock.after(scope_, kExperienceDelay,
                              [this, from, text = std::move(text)] { showExperience(from, text); });
}

void ClientEntityController::showExperience(Vector2D from, const std::string& text) {
  const DisplayObjectPtr bar = rewardTarget(RewardKind::xp);
  if (!bar || !bar->onStage() || !world_.player) return;
  Container& hud = Global::gpuUI->layer(UILayer::hud);
  const auto icon = hud.add(make<Container>());
  icon->touchable = false;
  icon->add(Global::models->getDisplay("ICON_xp"));
  appendText(*icon, text, 32);
  const float scale = Global::resizer->scaleOf(SCALEGROUP_HUD);
  const Point start = hud.fromStage(world_.camera.projectToScreen(from.toPoint()));
  const Rect goal = bar->boundsIn(&hud);
  icon->moveTo(start.x, start.y - 10 * scale);
  icon->setScale(0);
  const auto tween = [this, icon](double seconds) {
    return Global::engine->motion.tween(scope_, icon, seconds).ease(Ease::linear);
  };
  tween(0.4).delay(0.2).to("y", start.y - 90 * scale).to("scale", scale).then([tween, icon, goal] {
    tween(1).to("x", goal.x + goal.width / 2).to("y", goal.y + goal.height / 2).then([icon] {
      icon->removeFromParent();
    });
  });
}

}  // namespace quennary
