/*
 * Adds the drone controller to the world and a console value that reports on the drones. The
 * report is built afresh from the controller's list at each request and changes nothing.
 */
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/robots/client_entity_controller.h"
#include "game/space/ships/space_ship.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

/// The drones by their art, those of the own ship apart from the others: `drones.own.gunbot1.actions`.
Value describeDrones() {
  // The controller is a part of the world, so there is nothing to ask before a world exists.
  if (!Global::world) return {};
  Value own = Value::object(), others = Value::object();
  for (const auto& drone : clientEntities().drones()) {
    const SpaceShip* const ship = drone->targetEntity();
    // The ship is gone while its drone may still be listed, and the distance below needs it.
    if (!ship) continue;
    (ship->isPlayer() ? own : others)
        .set(RobotType::of(drone->robot).art,
             Value::object({{"seen", drone->display->visible},
                            {"distance", int(drone->position.distanceTo(ship->position))},
                            {"actions", drone->actionsDone},
                            {"beam", drone->display->hasBeam()},
                            {"low", drone->robot.isBatteryLow()}}));
  }
  return Value::object({{"count", own.size() + others.size()}, {"own", own}, {"others", others}});
}

}  // namespace

void installRobots(Features& features) {
  features.add(worldPart<ClientEntityController>());
  features.add(ConsoleValue{"drones", describeDrones});
}

}  // namespace quennary
