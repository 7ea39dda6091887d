#pragma once

#include <string>

#include "base/clock.h"
#include "base/signal.h"
#include "base/value.h"

namespace quennary {

class Engine;
class Player;

/// The weapons of the own ship: which one is active, when each may fire again, and what is left to fire.
/// The server decides every shot; this only asks and shows.
class WeaponController {
 public:
  enum Slot { NONE = 0, WEAPON_ENERGY = 1, WEAPON_MISSILE = 2, DEVICE_MINING = 3, DEVICE_REPAIRKIT = 6 };

  WeaponController(Engine& engine, Player& ship);

  bool has(int slot) const { return weapon(slot).isObject(); }
  const Value& weapon(int slot) const;
  int active() const { return active_; }
  void activateWeapon(int slot);
  /// To the next one that the ship has.
  void switchWeapon();
  double range(int slot) const;  ///< in world units
  /// So that the player sees as far as the active weapon reaches.
  void fitZoom();

  /// Once, for what isn't fired but used.
  void use(int slot);
  /// What the server says of a shot: when the weapon is ready again, and what is left of its ammunition.
  void fired(const Value& about);
  /// 1 right after a shot, 0 when it is ready.
  double cooling(int slot) const;
  /// Of the ammunition that is fired; -1 for what never runs out.
  int ammunition(int slot) const;
  /// How good the loaded ammunition is, 0 to 3.
  int grade(int slot) const;

  Signal<> changed;  ///< another weapon, or other ammunition

 private:
  Engine& engine_;
  Player& ship_;
  int active_ = NONE;
  double readyAt_[32] = {};  // in the server's time
  Duration switched_{0};
  Scope scope_;
};

}  // namespace quennary
