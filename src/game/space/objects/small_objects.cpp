#include "game/space/objects/small_objects.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/ships/player.h"

namespace quennary {

void pulse(Scope& scope, DisplayObject& object, double seconds) {
  Global::engine->motion.tween(scope, object.shared_from_this(), seconds)
      .from("scale", 1)
      .to("scale", 1.2)
      .yoyo();
}

DebrisCloud::DebrisCloud(Engine& engine, Value data)
    : Entity(engine, std::move(data), EntityKind::debrisCloud) {
  display().setFramerate(20);
  display().setDisplay("debris_cloud");
  setMarker("hidingspot", "bigmarker_hidingspot");
}

Waypoint::Waypoint(Engine& engine, Value data) : Entity(engine, std::move(data), EntityKind::waypoint) {
  display().setFramerate(20);
  display().setDisplay("beacon_yellow");
  setMarker("beacon");
  pulse(scope_, *display().getLayerContainer(), 0.5);
}

DefenceTower::DefenceTower(Engine& engine, Value data) : Entity(engine, std::move(data), EntityKind::tower) {
  // The tens of its type tell what it does, and the ones its level.
  constexpr int kHealing = 1, kEmp = 2;
  const int role = data_["tower_type"].number() / 10;
  display().setDisplay(role == kHealing ? "tower_healing" : role == kEmp ? "tower_emp" : "tower_attack");
  data_.set("nick", Global::_ln(role == kEmp ? "tower_name.emp" : "tower_name.defense"));
  // In a match the own ship may fight for the other side.
  const Player* const own = Global::getPlayer();
  const int side = own ? own->getFaction() : Global::basePlayer->getFactionId();
  setMarker(getFaction() == side ? "RADARMARKER_tower" : "RADARMARKER_etower");
}

BattleStar::BattleStar(Engine& engine, Value data) : Entity(engine, std::move(data), EntityKind::battleStar) {
  display().setDisplay("battlestar_iso");
  if (getFaction() == 1) setMarker("red_battlestar");
  if (getFaction() == 2) setMarker("green_battlestar");
}

}  // namespace quennary
