#pragma once

#include <memory>
#include <optional>

#include "base/clock.h"
#include "game/space/robots/client_entity_display.h"
#include "game/space/robots/tactics.h"

namespace quennary {

/// The drone of one robot. It exists only on this client: it follows its ship where its tactic sends it, is
/// seen as much as its ship is, and blinks in the last minute of its battery.
class ClientRobot {
 public:
  /// With `stays` it flies home by itself that long after the last stay().
  ClientRobot(SpaceShip& ship, Robot robot, std::optional<Duration> stays);
  ~ClientRobot();

  /// None once the ship has ended. The tactic isn't asked any more by then.
  SpaceShip* targetEntity() const { return ship_; }
  RobotKind kind() const { return RobotType::of(robot).kind; }
  /// A frame of the world; `slow` once in half a second.
  void update(bool slow);
  /// Starts its time outside anew, but doesn't turn it back once it flies home.
  void stay();
  /// Flies back into the ship, and is finished a second later.
  void stopWorking();
  bool isFinished() const { return finished_; }
  void doAction(RobotAction action, const RobotActionData& data = {});

  Robot robot;
  Vector2D position;
  const std::shared_ptr<ClientEntityDisplay> display;
  std::unique_ptr<BaseClientEntityTactic> tactic;
  int actionsDone = 0;  ///< those that its kind has a show for

 private:
  void showPresence();

  Engine& engine_;
  SpaceShip* ship_;
  const std::optional<Duration> stays_;
  std::optional<Vector2D> homeFrom_;  // where it began to fly home
  double tweenBackPosition_ = 0, rotation_ = 0;
  bool grown_ = false, inView_ = true, finished_ = false;
  Scope moving_, staying_, scope_;
};

}  // namespace quennary
