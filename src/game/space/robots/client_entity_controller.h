#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/space/effects/action.h"
#include "game/space/robots/client_robot.h"

namespace quennary {

class GameWorld;

/// The drones of all pilots in the sector. Guns, guards and brains are always out, repair robots while the
/// shield isn't full, and mining robots for a while after each mining shot. The fight tells it what has
/// happened, and the drones act that out.
class ClientEntityController {
 public:
  explicit ClientEntityController(GameWorld& world);

  /// In the order in which they came out.
  const std::vector<std::unique_ptr<ClientRobot>>& drones() const { return drones_; }
  /// None if that robot has no drone outside. Don't keep the pointer beyond the frame.
  ClientRobot* getRobot(int robotId) const;
  /// The ship's last drone of a kind that isn't busy.
  ClientRobot* freeDrone(const Entity& ship, RobotKind kind) const;
  void doRobotAction(const Entity& ship, RobotAction action, const RobotActionData& data = {});

  /// Brings the ship's mining drones out and lets them work on the rock.
  void mine(SpaceShip& ship, const Entity& rock);
  /// The gun drones of whoever has fired this shot fire along, each at every second one.
  void joinShot(const Action& shot);
  /// Sends an icon with this text from a place in the world to the experience bar.
  void sendExperience(Vector2D from, std::string text);

 private:
  void escort(SpaceShip& ship);
  void setRobots(SpaceShip& ship);
  void followShield(SpaceShip& ship);
  void addRobot(SpaceShip& ship, const Robot& robot, std::optional<Duration> stays = {});
  void showExperience(Vector2D from, const std::string& text);

  GameWorld& world_;
  std::vector<std::unique_ptr<ClientRobot>> drones_;
  Scope scope_;
};

/// That of the world.
ClientEntityController& clientEntities();

}  // namespace quennary
