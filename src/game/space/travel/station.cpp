#include "game/space/travel/station.h"

#include "base/random.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/space/ships/player.h"
#include "game/space/travel/menus/station_menu.h"
#include "game/space/travel/travel.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr Duration kStationNearing = 250ms, kWarpDelay = 2s;
constexpr double kOnGate = 50, kWarpScatter = 100;

}  // namespace

Station::Station(Engine& engine, Value data)
    : Entity(engine, std::move(data), EntityKind::station), menu_(std::make_shared<UIStationMenu>(*this)) {
  display().setDisplay("main_station");
  display().setUI(menu_);
  setMarker("station", "big_station");
  const int owner = Global::getSector()->getCurrent()->getOwnerFaction();
  if (owner == 1 || owner == 2)
    display().addShipColor(owner == 1 ? "main_station_red" : "main_station_green");
  engine.clock.every(scope_, kStationNearing, [this] { checkStationNearing(); });
  engine.clock.after(scope_, kWarpDelay,
                     [this] { Global::world->part<Jump>().afterJump(scope_, [this] { warpToStation(); }); });
}

Station::~Station() { display().clearUI(); }

void Station::update(bool slow) {
  Entity::update(slow);
  menu_->keepOnScreen();
}

void Station::checkStationNearing() {
  if (menu_->isShipNear())
    menu_->show();
  else
    menu_->hide();
}

void Station::warpToStation() {
  const Player* const ship = Global::getPlayer();
  const Entity* const gate = Global::world->entities.getJumpgate();
  // A player who already leaves again must not lose the jump.
  if (!ship || ship->hasGroup() || ship->onAutopilot ||
      (gate && ship->position.distanceTo(gate->position) > kOnGate))
    return;
  static Random chance;
  const Vector2D middle = gate ? (position + gate->position) * 0.5 : position;
  ship->part<Travel>().startWarpToPosition(int(middle.x + chance.real(-kWarpScatter, kWarpScatter)),
                                           int(middle.y + chance.real(-kWarpScatter, kWarpScatter)));
}

}  // namespace quennary
