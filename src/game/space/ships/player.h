#pragma once

#include "game/space/combat/targeter.h"
#include "game/space/combat/weapon_controller.h"
#include "game/space/flight/keyboard_controll_input.h"
#include "game/space/flight/moused_controll_input.h"
#include "game/space/ships/space_ship.h"

namespace quennary {

/// The own ship. There is one at a time, from its arrival in space until it docks or is lost.
class Player final : public SpaceShip {
 public:
  Player(Engine& engine, Value data);
  ~Player() override;

  WeaponController weapons;
  Targeter targeter;

  void setName(const std::string& nick) override;
  void setGroupName(const std::string& name) override;
  void sync(const Value& data) override;
  void onStartMoving() override;
  void onStopMoving() override;
  void update(bool slow) override;

  /// Turns to a heading and flies on, at full speed until it is told otherwise.
  void steer(int frame);
  /// To a point of the screen, and stops there.
  void flyTo(Point screen);
  /// Why something can't be done, as a text's key.
  void notify(std::string_view key);
  /// How full the hold is, up to 1.
  double cargoPart() const;
  void setAmmunition(Text kind, const Value& left);

 private:
  void listen();
  void label();
  void press(const KeyInput& key);
  std::string driveSound() const;

  Duration notice_{-1h};  // when the last one came, or will
  KeyboardControllInput keys_;
  MousedControllInput mouse_;
};

}  // namespace quennary
