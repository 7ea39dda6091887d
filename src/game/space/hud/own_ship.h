#pragma once

#include "controls/theme.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

// For the elements of the interface that show the own ship's weapons.
namespace quennary {

/// None while there is no ship.
inline WeaponController* weapons() {
  return Global::world->player ? &Global::world->player->weapons : nullptr;
}

/// Calls `newShip` now and whenever there is another one, `change` when its weapons, ammunition or cargo have
/// changed.
template <class Ship, class Change>
void follow(Scope& scope, Scope& ship, Ship newShip, Change change) {
  const auto begin = [&ship, newShip, change] {
    ship.reset();
    if (WeaponController* const own = weapons()) {
      own->autofireEnabled.connect(ship, [change](const WeaponFireEvent&) { change(); });
      Global::dispatcher->addEventListener(ship, AmmoUpdateEvent::UPDATE, change);
      Global::dispatcher->addEventListener(ship, AmmoDepletedEvent::CHANGE, change);
      Global::dispatcher->addEventListener(ship, CargoEvent::UPDATE, change);
    }
    newShip();
  };
  Global::world->entered.connect(scope, begin);
  begin();
}

/// What is left for a slot to fire; -1 for what never runs out.
inline int ammunition(const WeaponController& own, int slot) {
  const DAmmoType* const ammo = own.getSlot(slot) ? own.getSlot(slot)->getActiveAmmo() : nullptr;
  return ammo && ammo->isConsumable() ? ammo->amount() : -1;
}

inline int gradeOf(const WeaponController& own, int slot) {
  return own.getSlot(slot) ? own.getSlot(slot)->activeGrade() : 0;
}

inline void useBooster(const WeaponController& own, int slot) {
  if (own.cooling(slot) <= 0) Global::requests->fire(slot);
}

/// How full the hold is, up to 1.
inline float cargoPart(const Player& ship) {
  return std::min(1.f,
                  float(ship.cargo.getUsedCargoSpace()) / float(std::max(1, ship.cargo.getCargoSpace())));
}

/// To the mining laser, and once more back to the guns.
inline void toggleMining(WeaponController& own) {
  if (!own.activateWeapon(WeaponController::DEVICE_MINING)) own.switchWeapon(true);
}

/// A shade that leaves upwards while something becomes ready again.
inline void showCooling(DisplayObject& shade, double cooling) {
  shade.visible = cooling > 0;
  if (!shade.visible) return;
  Rect left = shade.localBounds();
  left.height *= float(cooling);
  shade.setMask(left);
}

inline void showCount(TextField& text, int count, int grade) {
  text.setText(count < 0 ? "" : Utils::numberToUnit(count, 10'000));
  TextStyle style = text.style();
  style.color = grade == 2 ? theme::kGold : theme::kText;
  text.setStyle(style);
}

}  // namespace quennary
