#pragma once

#include <array>
#include <optional>

#include "base/clock.h"
#include "base/signal.h"
#include "game/space/combat/action_slot.h"

namespace quennary {

class Player;

/// A weapon was switched on or off, or has fired and cools down.
struct WeaponFireEvent {
  int weaponType = 0;       ///< the slot
  int cooldown = 0;         ///< milliseconds that are left
  double cooldownTime = 0;  ///< the server time at which they end
};

/// The weapons of the own ship: its fitted slots, the ammunition, and which weapon is active. It fits
/// crosshair and zoom to that weapon's range. The server decides every shot; this only asks and shows.
/// Changes of the ammunition are told by AmmoUpdateEvent and AmmoDepletedEvent.
class WeaponController : public WeaponSlot {
 public:
  static constexpr Duration SWITCH_WEAPON_INTERVAL = 200ms;

  explicit WeaponController(Player& ship);
  /// Builds slots and counts from the ship's record. Until then no slot is fitted.
  void init();

  DAmmoList ammo;
  /// None if nothing is fitted there.
  const DActionSlot* getSlot(int slot) const;
  const DActionSlot* getActionSlotByBlueprintId(int blueprintId) const;
  WeaponType getWeaponTypeFromSlotByBlueprintId(int blueprintId) const;

  /// The active weapon's slot; NONE if there is none.
  int currentAutoFireType() const { return active_; }
  bool activateWeapon(int slot, bool silent = false);
  /// Refused for the only gun of a ship, unless another slot takes over.
  bool deactivateWeapon(int slot, int switchTarget = -1);
  void deactivateActiveWeapon();
  /// From one gun to the other. Unless forced, at most once in SWITCH_WEAPON_INTERVAL.
  void switchWeapon(bool forced = false);

  /// The zoom that was last fitted to a weapon; 1 if there is none.
  float currentZoomScale = 1;
  /// Brings the camera back to the active weapon's range, after something else has zoomed.
  void fitZoom(double seconds = 0.7);

  /// Asks to use a slot once, or tells the player why not.
  void requestFire(int slot);
  void requestAutoFireStop();

  /// The server has said when a slot is ready again.
  void cooldown(int slot, double serverEndTime = -1);
  /// 1 right after a shot, 0 when the slot is ready.
  double cooling(int slot) const;
  /// Takes the counts that an action's targeter values hold.
  void updateAmmo(const Value& values);
  /// What has run out steps down to a lower grade: the active weapon with a notice, repair kits without.
  void checkAmmo();

  Signal<> ready;
  Signal<const WeaponFireEvent&> autofireEnabled, autofireDisabled;
  Signal<const WeaponFireEvent&> autofireCooling;  ///< of a gun
  Signal<const WeaponFireEvent&> fireCooling;      ///< of any other slot

 private:
  bool isEmpty(int slot) const;
  void changeToWorstAmmo(DActionSlot& slot);
  const char* refusalOf(int slot) const;

  Player& ship_;
  std::array<std::optional<DActionSlot>, kLast + 1> slots_;
  int active_ = NONE;
  Duration lastSwitch_ = -SWITCH_WEAPON_INTERVAL;
  Scope repairGuard_, zoom_;
};

}  // namespace quennary
