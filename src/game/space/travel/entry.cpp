#include "game/space/travel/entry.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/ship_object.h"
#include "game/space/ships/player.h"
#include "game/space/world/sector.h"

namespace quennary {
namespace {

ShipBlueprint ownBlueprint() {
  if (const Player* const ship = Global::getPlayer()) return ship->getShipBlueprint();
  const auto ships = recordsOf<ShipObject>(Global::basePlayer->getShips());
  return firstWith(ships, &ShipObject::isActive, true).getBlueprint();
}

}  // namespace

Visitor ownVisitor() {
  const BasePlayer& player = *Global::basePlayer;
  Visitor visitor{
      .faction = player.getFactionId(), .level = player.getXPLevel(), .alliance = player.getAllianceId()};
  if (const ShipBlueprint blueprint = ownBlueprint()) {
    visitor.blueprint = blueprint.getBlueprintId();
    visitor.shipSize = blueprint.size();
  }
  return visitor;
}

Visitor visitorOf(const Entity& ship) {
  const BasePlayer& player = *Global::basePlayer;
  const bool ally = player.isInAlliance() && ship.getAllianceName() == player.getAllianceName();
  return {.faction = ship.getFaction(),
          .level = ship.getValue("xp_level").number(),
          .blueprint = ship.getValue("blueprint")["id"].number(),
          .shipSize = ship.getSize(),
          .alliance = ally ? player.getAllianceId() : 0};
}

bool mayEnter(const Sector& sector) { return sector.refusalOf(ownVisitor()) == SectorRefusal::none; }

std::string textOf(SectorRefusal refusal) {
  switch (refusal) {
    case SectorRefusal::foreign:
      return Global::_ln("worldmap.blocked.foreign");
    case SectorRefusal::starters:
      return Global::_ln2("worldmap.blocked.starters", Value::object({{"LEVEL", kStarterSectorLevel}}));
    case SectorRefusal::shipSize:
      return Global::_ln("worldmap.blocked.ship_size");
    case SectorRefusal::locked:
      return Global::_ln("alliance.decode_jumpgate_lock.title");
    default:
      return Global::_ln("worldmap.blocked.filter");
  }
}

}  // namespace quennary
