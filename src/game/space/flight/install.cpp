#include "game/core/features.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/space/flight/crosshair_commands.h"
#include "game/space/flight/gamepad_steering.h"
#include "game/space/flight/keyboard_controll_input.h"
#include "game/space/flight/moused_controll_input.h"
#include "game/space/ships/player.h"

namespace quennary {
namespace {

/// Connects keys and pointer with one own ship.
class OwnShipInput {
 public:
  explicit OwnShipInput(Player& ship) : mouse_(ship, keys_) {
    Scope& scope = ship.lifetime();
    Global::keyboard->key.connect(scope, [this](const KeyInput& key) { keys_.take(key); });
    Global::keyboard->released.connect(scope, [this] { keys_.reset(); });
    keys_.steerCommand.connect(scope, [&ship](int frame) { ship.steer(frame); });
    keys_.moveCommand.connect(scope, [&ship] { ship.thrust(); });
    keys_.brakeCommand.connect(scope, [&ship] {
      if (!ship.onAutopilot) ship.movement().stop();
    });
    keys_.switchWeaponCommand.connect(scope, [&ship] { ship.weapons.switchWeapon(); });
    Global::dispatcher->addEventListener(
        scope, CrosshairCommandEvent::TURNCROSSHAIR_COMMAND,
        [&ship](const CrosshairCommandEvent& event) { ship.crosshair().startTurn(event.dir); });
    Global::dispatcher->addEventListener(scope, CrosshairCommandEvent::STOPCROSSHAIR_COMMAND,
                                         [&ship] { ship.crosshair().stopTurn(); });
  }

 private:
  KeyboardControllInput keys_;
  MousedControllInput mouse_;
};

}  // namespace

void installFlight(Features& features) {
  features.add(ownShipPart<OwnShipInput>());
  features.add(ownShipPart<GamepadSteering>());
}

}  // namespace quennary
