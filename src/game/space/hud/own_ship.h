#pragma once

#include "controls/theme.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/world/game_world.h"

// For the elements of the interface that show the own ship's weapons.
namespace quennary {

/// None while there is no ship.
inline WeaponController* weapons() {
  return Global::world->player ? &Global::world->player->weapons : nullptr;
}

/// Calls `newShip` now and whenever there is another one, `change` when its weapons or ammunition have
/// changed.
template <class Ship, class Change>
void follow(Scope& scope, Scope& ship, Ship newShip, Change change) {
  const auto begin = [&ship, newShip, change] {
    ship.reset();
    if (WeaponController* const own = weapons()) own->changed.connect(ship, change);
    newShip();
  };
  Global::world->entered.connect(scope, begin);
  begin();
}

/// To the mining laser, and once more back to the guns.
inline void toggleMining(WeaponController& own) {
  own.active() == WeaponController::DEVICE_MINING ? own.switchWeapon()
                                                  : own.activateWeapon(WeaponController::DEVICE_MINING);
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
