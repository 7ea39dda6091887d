#include "game/space/ships/ships.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/space/flight/timed_server2_movement.h"
#include "game/space/hud/radar/minimap_marker.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

using Plate = ShipInfoDisplay;

}  // namespace

NetPlayer::NetPlayer(Engine& engine, Value data) : SpaceShip(engine, std::move(data), EntityKind::netPlayer) {
  movement_ = std::make_unique<TimedServer2Movement>(engine, *this);
  display().setDisplay(getDisplayName());
  setMarker(
      std::make_unique<MinimapMarker>("fightgroup", position, MinimapMarker::Options{.nickName = getName()}));
  label();
  initModulators();
}

void NetPlayer::label() {
  const Player* const own = Global::world->player.get();
  const bool friends = hasGroup() && own && own->getGroupName() == getGroupName();
  const bool red = getFaction() == 1;
  setMarker(friends ? "fightgroup" : red ? "red_netplayer" : "green_netplayer");
  marker()->setLabelColor(friends ? theme::kAccent : red ? theme::kFaction1 : theme::kFaction2);
  display().getInfoHud().setName({.name = getName(),
                                  .alliance = getAllianceName(),
                                  .group = getGroupName(),
                                  .style = friends             ? Plate::PLAYER_GROUP
                                           : getFaction() == 1 ? Plate::PLAYER_RED
                                                               : Plate::PLAYER_GREEN,
                                  .level = data_["dp_level"].number(),
                                  .admin = data_["admin"].number() > 0,
                                  .picture = pilotPicture()});
}

}  // namespace quennary
