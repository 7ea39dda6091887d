#include "game/space/objects/targets.h"

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/space/flight/server_movement.h"
#include "game/space/objects/small_objects.h"

namespace quennary {

TargetDummy::TargetDummy(Engine& engine, Value data)
    : Entity(engine, std::move(data), EntityKind::targetDummy) {
  isTargetable = true;
  display().setFramerate(20);
  display().setDisplay("beacon_red");
  display().getInfoHud().setName({.name = getName(), .style = ShipInfoDisplay::NPC});
  setMarker("npc");
  engine.clock.after(scope_, 1s,
                     [this] { pulse(scope_, display().getLayer(EntityDisplayGpu::SHIP_LAYER), 0.5); });
}

void TargetDummy::onShoot(const Value& report) {
  Value weapon = Value::object({{"slotId", report["slot"].number(WeaponSlot::WEAPON_ENERGY)},
                                {"weapon_cool_again_at", -1},
                                {"weapon_level", report["weapon_level"]},
                                {"ammo_grade", report["ammo_grade"]}});
  if (report.has("ammo_type")) weapon.set(report["ammo_type"].text(), report["ammo_amount"]);
  Global::server->injectAction(Value::object(
      {{"targeter", report["targeter"]},
       {"target", getId()},
       {"targeter_values", weapon},
       {"target_values",
        Value::object({{"effectId", report["effect"]}, {"shield", getCurrentShield() - dmgPerHit}})}}));
}

PvPStation::PvPStation(Engine& engine, Value data)
    : SpaceShip(engine, std::move(data), EntityKind::pvpStation, ShipDisplayGpu::turret) {
  movement_ = std::make_unique<ServerMovement>(*this);
  setMaxShield(getMaximumShield(), true);
  setReadyState(READY_STATE_NORMAL);
  setMarker("station", "big_station");
  display().setFrame(0);
  display().setDisplay("main_station");
  display().getInfoHud().setName({.name = getName(), .style = ShipInfoDisplay::PVP_STATION});
  display().alwaysShowDamageBar();
  if (getFaction() == 1) display().addShipColor("main_station_red");
  if (getFaction() == 2) display().addShipColor("main_station_green");
  // Whoever arrives late finds the wreck.
  setShield(data_["shield"].number(-1));
}

void PvPStation::setShield(int shield) {
  SpaceShip::setShield(shield);
  showShield();
  if (shield == 0) {
    display().getLayer(EntityDisplayGpu::TOP_LAYER).visible = false;  // its colour and its name plate
    display().setDisplay("main_station_destroyed");
  }
  Global::dispatcher->dispatch(OutpostEvent::SHIELD_UPDATE, {});
}

}  // namespace quennary
