#include "game/space/robots/active_robots.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr RobotType kUnknownRobot;
constexpr RobotType kRobotTypes[] = {
    {Robot::REPAIR_ITEM_TYPE, RobotKind::repair, "robot_repair_silver"},
    {Robot::REPAIR2_ITEM_TYPE, RobotKind::repair, "robot_repair_gold"},
    {Robot::REPAIR3_ITEM_TYPE, RobotKind::repair, "robot_repair_platinum"},
    {Robot::MINE_ITEM_TYPE, RobotKind::mining, "robot_mining_silver"},
    {Robot::MINE2_ITEM_TYPE, RobotKind::mining, "robot_mining_gold"},
    {Robot::MINE3_ITEM_TYPE, RobotKind::mining, "robot_mining_platinum"},
    {Robot::GUN_ITEM_TYPE, RobotKind::gun, "gunbot1"},
    {Robot::GUN2_ITEM_TYPE, RobotKind::gun, "gunbot2"},
    {Robot::GUN3_ITEM_TYPE, RobotKind::gun, "gunbot3"},
    {Robot::HIVESPAWNBOT_ITEM_TYPE, RobotKind::gun, "hivespawnbot"},
    {Robot::GUARD_ITEM_TYPE, RobotKind::guard, "guardbot1"},
    {Robot::GUARD2_ITEM_TYPE, RobotKind::guard, "guardbot2"},
    {Robot::GUARD3_ITEM_TYPE, RobotKind::guard, "guardbot3"},
    {Robot::BRAIN_ITEM_TYPE, RobotKind::brain, "brainbot1"},
    {Robot::BRAIN2_ITEM_TYPE, RobotKind::brain, "brainbot2"},
    {Robot::BRAIN3_ITEM_TYPE, RobotKind::brain, "brainbot3"},
};

}  // namespace

const RobotType& RobotType::of(const Robot& robot) {
  const auto found = std::ranges::find(kRobotTypes, robot.getItemTypeId(), &RobotType::itemType);
  return found == std::end(kRobotTypes) ? kUnknownRobot : *found;
}

std::vector<Robot> ActiveRobots::of(const Entity& ship) {
  std::vector<Robot> robots = recordsOf<Robot>(ship.getValue("robots"));
  std::erase_if(robots, [](const Robot& robot) { return robot.getRemainingTime() <= 0; });
  return robots;
}

std::vector<Robot> ActiveRobots::of(const Entity& ship, RobotKind kind) {
  std::vector<Robot> robots = of(ship);
  std::erase_if(robots, [kind](const Robot& robot) { return RobotType::of(robot).kind != kind; });
  return robots;
}

void ActiveRobots::remove(int robotId) {
  const auto stopIn = [robotId](const Value& list) {
    if (Robot robot = firstWith(recordsOf<Robot>(list), &Robot::getId, robotId)) robot.setRemainingTime(0);
  };
  stopIn(Global::basePlayer->getRobotData());
  for (const Entity* const ship : Global::world->entities.getPlayers()) stopIn(ship->getValue("robots"));
}

}  // namespace quennary
