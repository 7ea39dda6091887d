#pragma once

#include "game/space/combat/modifier_controller.h"
#include "game/space/displays/ship_display_gpu.h"
#include "game/space/flight/entity_movement.h"
#include "game/space/world/entity.h"

namespace quennary {

/// A ship, with a pilot or without: it flies, turns, and may be hidden.
class SpaceShip : public Entity {
 public:
  // Whether others see it: the server hides ships for a while after they arrive.
  static constexpr int READY_STATE_NOT_VISIBLE = 0, READY_STATE_NORMAL = 1, READY_STATE_INVINCIBLE = 2,
                       READY_STATE_SPECTATOR = 3;

  SpaceShip(Engine& engine, Value data, std::string_view layer,
            ShipDisplayGpu::Kind kind = ShipDisplayGpu::ship);

  ShipDisplayGpu& display() const { return static_cast<ShipDisplayGpu&>(Entity::display()); }
  IEntityMovement& movement() const { return *movement_; }
  double serverSpeed() const { return speed_; }  ///< units a second
  void setServerSpeed(double speed) { speed_ = speed; }
  double rotation() const;             ///< radians
  std::string getDisplayName() const;  ///< of its picture, in the colour of its side

  int getReadyState() const { return data_["ready"].number(); }
  void setReadyState(int state);
  ModifierController mods;
  void setModifiedValue(std::string_view key, const Value& value);
  bool hasGroup() const { return !getGroupName().empty(); }
  virtual void setGroupName(const std::string& name) { data_.set("fightgroup_name", name); }

  virtual void onStartMoving() { display().startMovement(); }
  virtual void onStopMoving() { display().stopMovement(); }
  /// In a mist that hides it from others; its own pilot sees it fainter.
  void setInMistZone(bool inside);

  void update(bool slow) override;
  void sync(const Value& data) override;

 protected:
  std::unique_ptr<IEntityMovement> movement_;

 private:
  void blink(bool on);
  void showModifier(const std::string& name, bool on);

  double speed_ = 0;
  Scope blinking_;
  bool inMistZone_ = false;
};

}  // namespace quennary
