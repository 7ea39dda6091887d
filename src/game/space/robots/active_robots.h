#pragma once

#include <string_view>
#include <vector>

#include "game/player/robot.h"

namespace quennary {

class Entity;

enum class RobotKind { none, repair, mining, gun, guard, brain };

/// What a robot of one item type does, and how its drone looks.
struct RobotType {
  int itemType = 0;
  RobotKind kind = RobotKind::none;
  std::string_view art = "";

  /// Of the kind `none` for an item type that is no known robot.
  static const RobotType& of(const Robot& robot);
};

/// The robots that run in the sector. Each ship brings its own in its record, so they come and go with it.
namespace ActiveRobots {

/// Those of the ship that have time left, in the server's order.
std::vector<Robot> of(const Entity& ship);
std::vector<Robot> of(const Entity& ship, RobotKind kind);
/// Its time is over: it stops on whichever ship carries it, and in the player's own list.
void remove(int robotId);

}  // namespace ActiveRobots
}  // namespace quennary
