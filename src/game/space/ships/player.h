#pragma once

#include "game/core/parts.h"
#include "game/player/ship_blueprint.h"
#include "game/space/combat/cargo_controller.h"
#include "game/space/combat/targeter.h"
#include "game/space/combat/weapon_controller.h"
#include "game/space/ships/space_ship.h"

namespace quennary {

/// The own ship. There is one at a time, `Global::world->player`, from its arrival in space until it docks or
/// is destroyed; a jump only gives it a new record. It is made with its weapons, its targeter, its cargo and
/// the parts that features have installed with `ownShipPart<Part>()`. When the sector's art is loaded the
/// world calls setShip(), which builds the weapons and raises ReadyEvent::PLAYER_READY.
class Player final : public SpaceShip {
 public:
  Player(Engine& engine, Value data);
  ~Player() override;

  WeaponController weapons;
  CargoController cargo;
  Targeter targeter;
  /// What a feature keeps with the own ship: `part<Travel>()`.
  template <class Part>
  Part& part() const {
    return parts_.get<Part>();
  }
  ShipCrosshair& crosshair() const { return display().crosshair(); }

  void setShip();
  Signal<> ready;  ///< from setShip(), for the parts

  ShipBlueprint getShipBlueprint() const { return ShipBlueprint(data_["blueprint"]); }
  /// By the engine's clock; see ActionHandler.
  Duration getLastHitTime();
  /// Tells the player something, by the key of a text.
  void notify(std::string_view key);

  /// Turns to a heading of FrameAngle.
  void steer(int frame);
  /// Flies on at full speed, unless the input is disabled.
  void thrust();
  /// Flies to a point of the screen and stops there.
  void flyTo(Point screen);
  void disableInput();
  void enableInput() { inputEnabled_ = true; }
  /// While something else flies the ship, every command to steer or move is ignored.
  bool onAutopilot = false;
  Signal<> moved;  ///< the player has told it to fly

  std::string getFBId() const override;
  bool isFacebookImageAllowed() const override;
  std::string getZarnessaId() const override { return data_["zarnessa_id"].text(); }
  std::string getPelloranAvatar() const override;
  void label() override;
  void setShield(int shield) override;
  void onUpdateShield(const Value& news) override;
  void sync(const Value& data) override;
  void update(bool slow) override;
  void destruction() override;

 private:
  void listen();
  void playSounds();

  bool inputEnabled_ = true;
  Parts<Player> parts_;
};

/// How long the last hit still keeps the player from jumping, joining a group and sending one on.
Duration hitLockLeft();

/// The row by which a feature keeps something with each own ship: `features.add(ownShipPart<Travel>())`. Its
/// constructor takes the Player, and it connects to whatever it hears with the ship's lifetime().
template <class Part>
PartRow<Player> ownShipPart() {
  return PartRow<Player>::of<Part>();
}

}  // namespace quennary
