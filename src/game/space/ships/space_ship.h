#pragma once

#include "game/space/combat/modifier_controller.h"
#include "game/space/displays/ship_display_gpu.h"
#include "game/space/flight/entity_movement.h"
#include "game/space/world/entity.h"

namespace quennary {

/// A ship, with a pilot or without: it flies, turns, carries timed modifiers and may be hidden. The class
/// that derives from it sets `movement_` and the art.
///
/// Whatever hides it only sets a cause (ready state, cloak, mist, hide(), cover); presence() follows from all
/// of them together. Modified values lie over the server's record and never change it.
class SpaceShip : public Entity, public ReadyState {
 public:
  enum ClassType { COMMON, TANK, SUPPORT, FIGHTER };
  static constexpr std::string_view CLASS_1 = "assault", CLASS_2 = "battle", CLASS_3 = "capital";
  static constexpr std::string_view TANK_SUBCAT = "tank", FIGHTER_SUBCAT = "fighter",
                                    SUPPORT_SUBCAT = "support", HUNTER_SUBCAT = "hunter";
  static constexpr std::string_view CARGOSPACE = "cargospace";

  SpaceShip(Engine& engine, Value data, EntityKind kind, ShipDisplayGpu::Kind look = ShipDisplayGpu::ship);

  SpaceShip* asShip() final { return this; }
  ShipDisplayGpu& display() const { return static_cast<ShipDisplayGpu&>(Entity::display()); }
  virtual std::string getDisplayName() const;  ///< of its art, in the colour of its side
  int getClassType() const { return data_["class_type"].number(); }
  bool hasGroup() const { return !getGroupName().empty(); }
  void setGroupName(const std::string& name);
  void setName(const std::string& nick) override;
  /// Writes the name plate anew.
  virtual void label() {}

  // Flying
  IEntityMovement& movement() const { return *movement_; }
  double rotation() const override;
  double serverSpeed() const { return speed_; }  ///< units a second, as it is now
  /// A slow area lets it fly at this speed. Boosters that start or end inside are slowed by the same part.
  void enterSlowArea(double speed);
  void leaveSlowArea(double speed);
  bool moving() const { return moving_; }
  /// For its movement model.
  void onStartMoving();
  void onStopMoving();
  Signal<> startedMoving, stoppedMoving;

  // Modifiers
  ModifierController mods;
  /// Adds the modifiers that were running when the ship arrived.
  void initModulators();
  const Value& getModifiedValue(std::string_view key) const;
  void setModifiedValue(std::string_view key, const Value& value);

  // Presence
  int getReadyState() const { return data_["ready"].number(); }
  void setReadyState(int state);
  bool isReady() const { return getReadyState() == READY_STATE_NORMAL; }
  bool isInvincible() const { return getReadyState() == READY_STATE_INVINCIBLE; }
  bool isSpectator() const { return getReadyState() == READY_STATE_SPECTATOR; }
  bool isCloaked() const { return getModifiedValue("visible").number(1) == 0; }
  bool isFullHidden() const { return hidden_ || isCloaked(); }
  void hide();
  /// Another player's quest ship stays hidden.
  void unHide();
  bool inMistZone() const { return inMist_; }
  void setInMistZone(bool inside);
  Cover cover() const { return cover_; }
  void setCover(Cover cover);
  bool inAsteroidsZone = false, inMagneticShroud = false;

  /// Of the weapon in a slot; all 0 for an empty one.
  WeaponRange rangeOf(int slot) const;
  /// The weapon's own range on this ship, from which the others follow.
  double nominalRangeOf(int slot) const;
  /// Of the weapon that fired last. Its shots fade between the optimal and the longest range.
  const WeaponRange& currentRange() const { return currentRange_; }
  void setCurrentRange(int slot);

  void update(bool slow) override;
  void sync(const Value& data) override;

  // No caller in the game.
  int shieldSize() const { return width() / 2; }

 protected:
  PresenceCauses presenceCauses() const override;

  std::unique_ptr<IEntityMovement> movement_;

 private:
  void refreshSpeed();

  Value modified_ = Value::object();
  WeaponRange currentRange_;
  double speed_ = 0, areaFactor_ = 1;
  Cover cover_ = Cover::none;
  bool hidden_ = false, inMist_ = false, moving_ = false;
};

}  // namespace quennary
